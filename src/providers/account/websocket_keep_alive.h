// Brings the realtime channel back when the signed-in user returns to the program.
#pragma once

#include <QObject>

#include "kit/state/container.h"

namespace providers {

// True while a meeting room is connected: then the room looks after the channel itself.
inline const kit::Cell<bool> roomKeepsChannelProvider{"roomKeepsChannel", false};

class WebSocketKeepAlive : public QObject {
  Q_OBJECT

 public:
  explicit WebSocketKeepAlive(kit::Ref ref);

 private:
  void applicationStateChanged(Qt::ApplicationState state);

  kit::Ref ref_;
};

inline const kit::Provider<std::shared_ptr<WebSocketKeepAlive>> webSocketKeepAliveProvider{
    "webSocketKeepAlive", [](kit::Ref ref) { return std::make_shared<WebSocketKeepAlive>(ref); }};

}  // namespace providers
