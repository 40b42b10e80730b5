#include "fake_service/http_server.h"

namespace fake_service {
namespace {

// Takes one whole call from the front of what has arrived.
std::optional<ServerCall> takeCall(QByteArray& received) {
  const auto end = received.indexOf("\r\n\r\n");
  if (end < 0) return std::nullopt;
  auto lines = received.first(end).split('\n');
  const auto first = lines.takeFirst().trimmed().split(' ');
  ServerCall call{first.value(0), first.value(1), {}, {}};
  for (const auto& line : lines) {
    const auto colon = line.indexOf(':');
    call.headers[line.first(colon).toLower()] = line.sliced(colon + 1).trimmed();
  }
  const auto length = call.headers.value("content-length").toLongLong();
  if (received.size() < end + 4 + length) return std::nullopt;
  call.body = received.sliced(end + 4, length);
  received.remove(0, end + 4 + length);
  return call;
}

}  // namespace

HttpServer::HttpServer() {
  server_.listen(QHostAddress::LocalHost);
  QObject::connect(&server_, &QTcpServer::newConnection, &server_, [this] {
    while (auto* socket = server_.nextPendingConnection()) serve(socket);
  });
}

QString HttpServer::address() const {
  return QStringLiteral("http://127.0.0.1:%1").arg(server_.serverPort());
}

void HttpServer::drip(qsizetype size) {
  for (auto& [socket, rest] : dripping_) {
    const auto drop = rest.first(std::min(size, rest.size()));
    if (socket) socket->write(drop);
    rest.remove(0, drop.size());
  }
  dripping_.removeIf([](const Drops& one) { return !one.socket || one.rest.isEmpty(); });
}

void HttpServer::sayFarewell() {
  for (auto* const socket : server_.findChildren<QTcpSocket*>()) {
    socket->write("HTTP/1.1 408 Request Timeout\r\nConnection: close\r\n\r\n");
    socket->disconnectFromHost();
  }
}

void HttpServer::serve(QTcpSocket* socket) {
  ++connections;
  const auto received = std::make_shared<QByteArray>();
  QObject::connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
  QObject::connect(socket, &QTcpSocket::readyRead, socket, [this, socket, received] {
    *received += socket->readAll();
    while (const auto call = takeCall(*received)) {
      calls += *call;
      const ServerAnswer reply = answer ? answer(*call) : ServerAnswer{200, "{}"};
      if (reply.silent) return;
      if (reply.hangUp) return socket->abort();
      QByteArray head = "HTTP/1.1 " + QByteArray::number(reply.status) +
                        " Answer\r\nContent-Length: " + QByteArray::number(reply.body.size()) +
                        "\r\n";
      if (!reply.contentType.isEmpty()) head += "Content-Type: " + reply.contentType + "\r\n";
      for (const auto& line : reply.headers) head += line + "\r\n";
      if (reply.drips) {
        socket->write(head + "\r\n");
        dripping_ += Drops{socket, reply.body};
        return;
      }
      socket->write(head + "\r\n" +
                    (reply.cutAfter < 0 ? reply.body : reply.body.first(reply.cutAfter)));
      if (reply.cutAfter >= 0) return socket->disconnectFromHost();
    }
  });
}

}  // namespace fake_service
