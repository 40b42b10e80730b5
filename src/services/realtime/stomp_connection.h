// One STOMP conversation over one WebSocket, from its opening to its end. It never comes back to
// life; whoever wants to reconnect makes another.
#pragma once

#include <functional>
#include <memory>

#include <QWebSocket>

#include "kit/clock.h"
#include "services/realtime/stomp_frame.h"

namespace services {

class StompConnection {
 public:
  struct Events {
    std::function<void()> connected;
    std::function<void(const StompFrame&)> frame;  // all others
    std::function<void(const QString& reason)> ended;
  };

  StompConnection(const QString& url, QList<std::pair<QString, QString>> identity,
                  std::shared_ptr<kit::Clock> clock, Events events);
  // Says good-bye when it was connected. No event comes any more.
  ~StompConnection();
  StompConnection(const StompConnection&) = delete;
  StompConnection& operator=(const StompConnection&) = delete;

  bool isConnected() const { return connected_ && !ended_; }
  // Whether the frame went out.
  bool send(const StompFrame& frame);

 private:
  void received(const QByteArray& message);
  void begin(const StompFrame& connected);
  void heard();
  void end(const QString& reason);

  QWebSocket* socket_;
  std::shared_ptr<kit::Clock> clock_;
  Events events_;
  bool connected_ = false;
  bool ended_ = false;
  kit::Duration longestSilence_;
  kit::Timer silence_;
  kit::Timer heartBeat_;
  // Expires with this object, which any event may destroy.
  std::shared_ptr<bool> life_ = std::make_shared<bool>(true);
};

}  // namespace services
