// The service's end of the realtime channel: remembers what it is told, says what the test wants.
#pragma once

#include <QPointer>
#include <QWebSocketServer>

#include "services/realtime/stomp_frame.h"

namespace fake_service {

class StompServer {
 public:
  // Port 0 takes any free one.
  explicit StompServer(quint16 port = 0);
  ~StompServer();
  // On everybody, as a killed service does.
  void hangUp();

  QList<services::StompFrame> frames;
  // Answered with an error, as services write it who leave the body empty.
  QString refusal;          // to CONNECT, when it is not empty
  QStringList closed;       // destinations that nobody may listen to
  bool confirms = false;    // every subscription
  bool namesFrames = true;  // that an error is about
  QString version = QStringLiteral("1.2");
  // Hangs up on longer ones: a frame comes in several messages.
  qsizetype longestMessage = 8 * 1024;
  qsizetype longestFrame = 64 * 1024;

  quint16 port() const { return server_.serverPort(); }
  QString address() const;
  QList<services::StompFrame> received(const QString& command) const;
  // Destinations that somebody listens to now.
  QStringList subscriptions() const;
  void publish(const QString& destination, const QString& body);
  void sayToAll(const QByteArray& message);                              // as it is
  int connections() const { return static_cast<int>(sockets_.size()); }  // so far
  int open() const;

 private:
  struct Subscription {
    QPointer<QWebSocket> socket;
    QString id;
    QString destination;
  };
  void serve(QWebSocket* socket);
  void take(QWebSocket* socket, const services::StompFrame& frame);
  void refuse(QWebSocket* socket, const services::StompFrame& frame, const QString& reason);

  QWebSocketServer server_;
  QList<QPointer<QWebSocket>> sockets_;
  QList<Subscription> subscriptions_;
};

}  // namespace fake_service
