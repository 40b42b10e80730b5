#include "media/ffi/signal_proxy.h"

#include <QNetworkProxy>

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using testing_kit::waitUntil;

namespace {

// The system alone would wait for many minutes, and the media library waits for the system.
TEST(SignalProxy, LeavesALineOverWhichNothingArrives) {
  QTcpServer server;
  ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
  const auto proxy =
      media::ffi::SignalProxy::to(QUrl(u"ws://127.0.0.1:%1"_s.arg(server.serverPort())));
  QTcpSocket library;
  library.setProxy(QNetworkProxy::NoProxy);
  library.connectToHost(QHostAddress::LocalHost,
                        static_cast<quint16>(QUrl(proxy->entrance()).port()));
  library.write("GET / HTTP/1.1\r\n\r\n");
  ASSERT_TRUE(waitUntil([&] { return server.hasPendingConnections(); }));
  QTcpSocket* const line = server.nextPendingConnection();
  line->setReadBufferSize(1);
  line->write("HTTP/1.1 101 Switching Protocols\r\n\r\n");
  ASSERT_TRUE(waitUntil([&] { return library.bytesAvailable() > 0; }));
  library.write(QByteArray(16'000'000, 'a'));
  EXPECT_TRUE(waitUntil([&] { return library.state() == QAbstractSocket::UnconnectedState; }));
}

}  // namespace
