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
  // Hangs up on everybody, as a killed service does.
  ~StompServer();

  QList<services::StompFrame> frames;
  QString refusal;  // answers CONNECT with this error when it is not empty

  quint16 port() const { return server_.serverPort(); }
  QString address() const;
  QList<services::StompFrame> received(const QString& command) const;
  // Destinations that somebody listens to now.
  QStringList subscriptions() const;
  void publish(const QString& destination, const QString& body);

 private:
  struct Subscription {
    QPointer<QWebSocket> socket;
    QString id;
    QString destination;
  };
  void serve(QWebSocket* socket);
  void take(QWebSocket* socket, const services::StompFrame& frame);

  QWebSocketServer server_;
  QList<QPointer<QWebSocket>> sockets_;
  QList<Subscription> subscriptions_;
};

}  // namespace fake_service
