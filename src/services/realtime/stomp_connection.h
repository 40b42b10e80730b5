// One STOMP conversation over one WebSocket, from its opening to its end. It never comes back to
// life; whoever wants to reconnect makes another.
#pragma once

#include <functional>
#include <memory>

#include <QWebSocket>

#include "kit/clock.h"
#include "platform/open_connections.h"
#include "services/realtime/stomp_frame.h"

namespace services {

class StompConnection {
 public:
  struct Events {
    std::function<void()> connected;
    std::function<void(const StompFrame&)> frame;  // all others; none behind an ERROR
    std::function<void(const QString& reason)> ended;
  };

  StompConnection(const QString& url, QList<std::pair<QString, QString>> identity,
                  std::shared_ptr<kit::Clock> clock, Events events);
  // Says good-bye when it was connected. No event comes any more.
  ~StompConnection();
  StompConnection(const StompConnection&) = delete;
  StompConnection& operator=(const StompConnection&) = delete;

  bool isConnected() const { return connected_ && !refused_ && !ended_; }
  // Whether the frame went out.
  bool send(const StompFrame& frame);

 private:
  void received(const QByteArray& message);
  void begin(const StompFrame& connected);
  void refused();
  void heard();
  void end(const QString& reason);

  QWebSocket* socket_;
  std::optional<platform::PromptConnecting> connecting_;
  std::shared_ptr<kit::Clock> clock_;
  Events events_;
  StompReader reader_;
  bool connected_ = false;
  bool refused_ = false;
  bool ended_ = false;
  kit::Duration longestSilence_;
  kit::Timer silence_;
  kit::Timer heartBeat_;
  // Expires with this object, which any event may destroy.
  std::shared_ptr<bool> life_ = std::make_shared<bool>(true);
};

}  // namespace services
