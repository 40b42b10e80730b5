// Brings the realtime channel back when the signed-in user returns to the program.
#pragma once

#include <QObject>

#include "kit/state/container.h"

namespace providers {

// True while a meeting room is connected: then the room looks after the channel itself.
extern const kit::Cell<bool> roomKeepsChannelProvider;

class WebSocketKeepAlive : public QObject {
  Q_OBJECT

 public:
  explicit WebSocketKeepAlive(kit::Ref ref);

 private:
  void applicationStateChanged(Qt::ApplicationState state);

  kit::Ref ref_;
};

extern const kit::Provider<std::shared_ptr<WebSocketKeepAlive>> webSocketKeepAliveProvider;

}  // namespace providers
