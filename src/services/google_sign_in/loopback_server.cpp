#include "services/google_sign_in/loopback_server.h"

#include <QHostAddress>

using namespace Qt::StringLiterals;

namespace services {
namespace {

constexpr qsizetype longestHead = 64 * 1024;

// "GET /?code=1 HTTP/1.1" to its address; one that cannot be read has no query.
kit::Uri addressIn(const QByteArray& head) {
  const auto words = head.left(head.indexOf('\r')).split(' ');
  return kit::Uri::parse(QString::fromLatin1(words.value(1))).value_or(kit::Uri());
}

void send(QTcpSocket& browser, int status, const QString& html) {
  const QByteArray body = html.toUtf8();
  browser.write("HTTP/1.1 " + QByteArray::number(status) +
                (status == 200 ? " OK" : " Bad Request") +
                "\r\nContent-Type: text/html; charset=utf-8\r\nContent-Length: " +
                QByteArray::number(body.size()) + "\r\nConnection: close\r\n\r\n" + body);
  browser.disconnectFromHost();
}

}  // namespace

LoopbackServer::LoopbackServer(std::function<bool(const kit::Uri&)> isAwaited,
                               QString pageForOthers)
    : isAwaited_(std::move(isAwaited)), pageForOthers_(std::move(pageForOthers)) {
  if (!server_.listen(QHostAddress::LocalHost, 0))
    throw std::runtime_error(server_.errorString().toStdString());
  QObject::connect(&server_, &QTcpServer::newConnection, &server_, [this] { accept(); });
}

QString LoopbackServer::address() const {
  return u"http://localhost:"_s + QString::number(server_.serverPort());
}

// Sockets are the server's children and are dropped with it.
void LoopbackServer::accept() {
  while (auto* socket = server_.nextPendingConnection())
    QObject::connect(socket, &QTcpSocket::readyRead, &server_, [this, socket] { read(socket); });
}

void LoopbackServer::read(QTcpSocket* socket) {
  if (caller_) return;
  const QByteArray head = socket->peek(longestHead);
  if (head.size() == longestHead) return socket->abort();
  if (!head.contains("\r\n\r\n")) return;
  const auto address = addressIn(head);
  if (!isAwaited_(address)) {
    socket->disconnect(&server_);
    return send(*socket, 400, pageForOthers_);
  }
  caller_ = socket;
  // Not from inside the socket's own signal: whoever waits may end this server.
  kit::postNextTurn([request = request_, address] { request.complete(address); });
}

kit::Task<> LoopbackServer::answer(int status, QString html) {
  const kit::Completer<> sent;
  const auto done = [sent] { kit::postNextTurn([sent] { sent.complete(); }); };
  QObject::connect(caller_, &QTcpSocket::disconnected, caller_, done);
  send(*caller_, status, html);
  if (caller_->state() != QAbstractSocket::UnconnectedState) co_await sent;
}

}  // namespace services
