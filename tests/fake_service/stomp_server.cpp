#include "fake_service/stomp_server.h"

#include <algorithm>

#include <QWebSocket>

using namespace Qt::StringLiterals;
using services::StompFrame;

namespace fake_service {
namespace {

void write(QWebSocket* socket, const StompFrame& frame) {
  socket->sendTextMessage(QString::fromUtf8(frame.toBytes()));
}

}  // namespace

StompServer::StompServer(quint16 port) : server_(u"test"_s, QWebSocketServer::NonSecureMode) {
  server_.listen(QHostAddress::LocalHost, port);
  QObject::connect(&server_, &QWebSocketServer::newConnection, &server_, [this] {
    while (auto* socket = server_.nextPendingConnection()) serve(socket);
  });
}

StompServer::~StompServer() { hangUp(); }

void StompServer::hangUp() {
  for (const auto& socket : sockets_) {
    if (!socket) continue;
    socket->disconnect();
    socket->abort();
    delete socket;
  }
}

QString StompServer::address() const { return u"ws://127.0.0.1:%1/ws"_s.arg(port()); }

QList<StompFrame> StompServer::received(const QString& command) const {
  QList<StompFrame> matching;
  for (const auto& frame : frames)
    if (frame.command == command) matching += frame;
  return matching;
}

QStringList StompServer::subscriptions() const {
  QStringList destinations;
  for (const auto& subscription : subscriptions_)
    if (subscription.socket) destinations += subscription.destination;
  return destinations;
}

void StompServer::publish(const QString& destination, const QString& body) {
  for (const auto& [socket, id, wanted] : subscriptions_)
    if (socket && wanted == destination)
      write(socket, {u"MESSAGE"_s, {{u"subscription"_s, id}, {u"destination"_s, wanted}}, body});
}

void StompServer::sayToAll(const QByteArray& message) {
  for (const auto& socket : sockets_)
    if (socket) socket->sendTextMessage(QString::fromUtf8(message));
}

int StompServer::open() const {
  return static_cast<int>(std::ranges::count_if(sockets_, [](const auto& one) { return one; }));
}

void StompServer::serve(QWebSocket* socket) {
  sockets_ += socket;
  QObject::connect(socket, &QWebSocket::disconnected, socket, &QObject::deleteLater);
  QObject::connect(socket, &QWebSocket::textMessageReceived, socket,
                   [this, socket, reader = services::StompReader()](const auto& text) mutable {
                     const QByteArray message = text.toUtf8();
                     const auto read = reader.read(message);
                     if (!read) return socket->close();
                     if (message.size() > longestMessage)
                       return socket->close(QWebSocketProtocol::CloseCodeTooMuchData);
                     for (const auto& frame : *read) take(socket, frame);
                   });
}

void StompServer::take(QWebSocket* socket, const StompFrame& frame) {
  frames += frame;
  const QString id = frame.header(u"id");
  const QString receipt = frame.header(u"receipt");
  if (frame.toBytes().size() > longestFrame) {
    refuse(socket, {}, u"The message is too long"_s);
  } else if (frame.command == u"CONNECT" && !refusal.isEmpty()) {
    refuse(socket, frame, refusal);
  } else if (frame.command == u"CONNECT") {
    write(socket,
          {u"CONNECTED"_s, {{u"version"_s, version}, {u"heart-beat"_s, u"10000,10000"_s}}, {}});
  } else if (frame.command == u"SUBSCRIBE" && closed.contains(frame.header(u"destination"))) {
    refuse(socket, frame, u"Nobody may listen to this"_s);
  } else if (frame.command == u"SUBSCRIBE") {
    subscriptions_ += Subscription{socket, id, frame.header(u"destination")};
    if (confirms) write(socket, {u"RECEIPT"_s, {{u"receipt-id"_s, receipt}}, {}});
  } else if (frame.command == u"UNSUBSCRIBE") {
    subscriptions_.removeIf([&](const auto& s) { return s.socket == socket && s.id == id; });
  } else if (frame.command == u"DISCONNECT") {
    write(socket, {u"RECEIPT"_s, {{u"receipt-id"_s, receipt}}, {}});
  }
}

void StompServer::refuse(QWebSocket* socket, const StompFrame& frame, const QString& reason) {
  StompFrame error{u"ERROR"_s, {{u"message"_s, reason}}, {}};
  const QString receipt = frame.header(u"receipt");
  if (namesFrames && !receipt.isEmpty()) error.headers.emplace_back(u"receipt-id"_s, receipt);
  write(socket, error);
  socket->close();
}

}  // namespace fake_service
