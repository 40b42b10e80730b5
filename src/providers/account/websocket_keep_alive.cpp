#include "providers/account/websocket_keep_alive.h"

#include <QGuiApplication>

#include "providers/account/auth_notifier.h"
#include "providers/realtime/websocket_provider.h"

namespace providers {

WebSocketKeepAlive::WebSocketKeepAlive(kit::Ref ref) : ref_(std::move(ref)) {
  connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
          &WebSocketKeepAlive::applicationStateChanged);
}

void WebSocketKeepAlive::applicationStateChanged(Qt::ApplicationState state) {
  if (state != Qt::ApplicationActive || !ref_.alive()) return;
  if (ref_.read(roomKeepsChannelProvider) || !ref_.read(authNotifierProvider).isAuthenticated() ||
      ref_.read(webSocketNotifierProvider).isConnected())
    return;
  ref_.holder(webSocketNotifierProvider)->connect().detach();
}

const kit::Cell<bool> roomKeepsChannelProvider{"roomKeepsChannel", false, kit::Keep::always};
const kit::Provider<std::shared_ptr<WebSocketKeepAlive>> webSocketKeepAliveProvider{
    "webSocketKeepAlive", [](kit::Ref ref) { return std::make_shared<WebSocketKeepAlive>(ref); }};

}  // namespace providers
