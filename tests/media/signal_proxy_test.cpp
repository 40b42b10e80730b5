#include "media/ffi/signal_proxy.h"

#include <QFile>
#include <QNetworkProxy>

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using testing_kit::waitUntil;

namespace {

// Comes to the proxy as the media library does.
struct Library : QTcpSocket {
  explicit Library(const media::ffi::SignalProxy& proxy) {
    setProxy(QNetworkProxy::NoProxy);
    connectToHost(QHostAddress::LocalHost, static_cast<quint16>(QUrl(proxy.entrance()).port()));
    write("GET / HTTP/1.1\r\n\r\n");
  }
};

// A library at one end, and a server at the other.
class SignalLine : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    proxy = media::ffi::SignalProxy::to(QUrl(u"ws://127.0.0.1:%1"_s.arg(server.serverPort())));
    library.emplace(*proxy);
    ASSERT_TRUE(waitUntil([&] { return server.hasPendingConnections(); }));
    line = server.nextPendingConnection();
  }

  QTcpServer server;
  std::shared_ptr<media::ffi::SignalProxy> proxy;
  std::optional<Library> library;
  QTcpSocket* line = nullptr;
};

// How many connections to a port here wait for the first sign of it.
int connectingTo(quint16 port) {
  QFile all(u"/proc/self/net/tcp"_s);
  if (!all.open(QIODevice::ReadOnly)) return 0;
  const QByteArray asked =
      ":" + QByteArray::number(port, 16).rightJustified(4, '0').toUpper() + " 02 ";
  return static_cast<int>(all.readAll().count(asked));
}

// The system alone would wait for many minutes, and the media library waits for the system.
TEST_F(SignalLine, LeavesALineOverWhichNothingArrives) {
  line->setReadBufferSize(1);
  line->write("HTTP/1.1 101 Switching Protocols\r\n\r\n");
  ASSERT_TRUE(waitUntil([&] { return library->bytesAvailable() > 0; }));
  library->write(QByteArray(16'000'000, 'a'));
  EXPECT_TRUE(waitUntil([&] { return library->state() == QAbstractSocket::UnconnectedState; }));
}

// Something between may go on acknowledging what no server hears.
TEST_F(SignalLine, EndsWhenNobodyAnswersThatTheLibraryClosesIt) {
  line->write("HTTP/1.1 101 Switching Protocols\r\n\r\n");
  ASSERT_TRUE(waitUntil([&] { return library->bytesAvailable() > 0; }));
  const QByteArray close("\x88\x80\0\0\0\0", 6);
  library->write(close);
  EXPECT_TRUE(waitUntil([&] { return library->state() == QAbstractSocket::UnconnectedState; }));
  EXPECT_TRUE(line->readAll().endsWith(close));
}

TEST(SignalReader, KnowsTheGoodbyeInWhateverPiecesItComes) {
  const QByteArray answer("HTTP/1.1 101 Switching Protocols\r\n\r\n"), news("\x82\x02\x2a\0", 4),
      goodbye("\x82\x04\x42\x02\x10\x04", 6), end("\x88\0", 2);
  struct Case {
    const char* what;
    std::vector<QByteArray> pieces;
    std::vector<qsizetype> ofThem;
  };
  const Case cases[] = {
      {"alone", {answer, goodbye, end}, {0, 6, 0}},
      {"with all else", {answer + news + goodbye + end}, {8}},
      {"in two", {answer + goodbye.first(3), goodbye.sliced(3) + end}, {0, 5}},
      {"in two frames", {answer, "\x02\x01\x42", "\x80\x03\x02\x10\x04"}, {0, 0, 5}},
      {"never", {answer, news, end}, {0, 0, 0}}};
  for (const auto& [what, pieces, ofThem] : cases) {
    media::ffi::SignalReader reader;
    std::vector<qsizetype> found;
    for (const QByteArray& piece : pieces) {
      reader.take(piece);
      found.push_back(reader.goodbye());
    }
    EXPECT_EQ(found, ofThem) << what;
  }
}

TEST_F(SignalLine, HoldsTheServersGoodbyeBack) {
  std::function<void()> letThrough;
  proxy->onGoodbye([&](media::DisconnectReason why, auto pass) {
    EXPECT_EQ(why, media::DisconnectReason::participantRemoved);
    letThrough = std::move(pass);
  });
  const QByteArray before("HTTP/1.1 101 Switching Protocols\r\n\r\n\x82\x02\x2a\0", 40);
  const QByteArray goodbye("\x82\x04\x42\x02\x10\x04");
  line->write(before + goodbye);
  line->disconnectFromHost();
  ASSERT_TRUE(waitUntil([&] { return letThrough && library->bytesAvailable() > 0; }));
  EXPECT_EQ(library->readAll(), before);
  EXPECT_EQ(library->state(), QAbstractSocket::ConnectedState);
  letThrough();
  EXPECT_TRUE(waitUntil([&] { return library->state() == QAbstractSocket::UnconnectedState; }));
  EXPECT_EQ(library->readAll(), goodbye);
}

// A busy server's news of somebody overtake each other, also those of his last visit.
TEST_F(SignalLine, TheNewestNewsOfSomebodyCount) {
  const auto news = [](char visit, char version) {
    return QByteArray("\x82\x0c\x2a\x0a\x0a\x08\x0a\x01", 8) + visit + '\x50' + version +
           "\x88\x01" + visit;
  };
  line->write("HTTP/1.1 101 Switching Protocols\r\n\r\n");
  ASSERT_TRUE(waitUntil([&] { return library->readAll().endsWith("\r\n\r\n"); }));
  for (const auto& [newest, late] : {std::pair(news(1, 3), news(1, 2)), {news(2, 1), news(1, 9)}}) {
    const QByteArray all = newest + late;
    line->write(all);
    ASSERT_TRUE(waitUntil([&] { return library->bytesAvailable() > all.size(); }));
    const QByteArray heard = library->readAll();
    EXPECT_TRUE(heard.startsWith(all));
    EXPECT_TRUE(heard.endsWith(newest.sliced(2)));
  }
  const QByteArray later = news(2, 3) + news(2, 2) + news(2, 4);
  line->write(later);
  ASSERT_TRUE(waitUntil([&] { return library->bytesAvailable() >= later.size(); }));
  EXPECT_EQ(library->readAll(), later) << "he may have left by then";
}

TEST_F(SignalLine, CallsTheServerBetweenTwoMessagesOnly) {
  ASSERT_TRUE(waitUntil([&] { return line->readAll().endsWith("\r\n\r\n"); }));
  line->write("HTTP/1.1 101 Switching Protocols\r\n\r\n");
  ASSERT_TRUE(waitUntil([&] { return library->bytesAvailable() > 0; }));
  const QByteArray message("\x82\x82\0\0\0\0ab", 8), call("\x8a\x80\0\0\0\0", 6);
  QByteArray heard;
  const auto hears = [&](const QByteArray& all) {
    return waitUntil([&] { return (heard += line->readAll()).size() >= all.size(); }) &&
           heard == all;
  };
  library->write(message.chopped(1));
  ASSERT_TRUE(hears(message.chopped(1)));
  proxy->call();
  library->write(message.last(1));
  ASSERT_TRUE(hears(message));
  proxy->call();
  EXPECT_TRUE(hears(message + call));
  EXPECT_TRUE(waitUntil([&] { return proxy->isHeard(); }));
}

// What is sent into a cut is repeated ever more seldom, and would miss the moment of its end.
TEST(SignalProxy, TriesALineAgainThatIsCut) {
  QTcpServer server;
  server.setListenBacklogSize(0);
  ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
  // The system does not even answer at a port whose queue of strangers is full.
  server.pauseAccepting();
  QTcpSocket first, second;
  for (QTcpSocket* const one : {&first, &second}) {
    one->setProxy(QNetworkProxy::NoProxy);
    one->connectToHost(QHostAddress::LocalHost, server.serverPort());
  }
  ASSERT_TRUE(waitUntil([&] { return connectingTo(server.serverPort()) > 0; }));
  const int before = connectingTo(server.serverPort());
  const auto proxy =
      media::ffi::SignalProxy::to(QUrl(u"ws://127.0.0.1:%1"_s.arg(server.serverPort())));
  proxy->beginToWait();
  const Library library(*proxy);
  EXPECT_TRUE(waitUntil([&] { return connectingTo(server.serverPort()) >= before + 2; }));
}

}  // namespace
