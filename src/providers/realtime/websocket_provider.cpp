#include "providers/realtime/websocket_provider.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {

WebSocketState WebSocketState::connected(int reconnectionAttempts) {
  WebSocketState state(Kind::connected);
  state.reconnectionAttempts_ = reconnectionAttempts;
  return state;
}

WebSocketState WebSocketState::error(QString message, bool isAuthError) {
  WebSocketState state(Kind::error);
  state.message_ = std::move(message);
  state.isAuthError_ = isAuthError;
  return state;
}

QString WebSocketState::toText() const {
  switch (kind_) {
    case Kind::disconnected:
      return u"WebSocketState.disconnected()"_s;
    case Kind::connecting:
      return u"WebSocketState.connecting()"_s;
    case Kind::connected:
      return u"WebSocketState.connected(reconnectionAttempts: "_s +
             QString::number(reconnectionAttempts_) + u')';
    case Kind::error:
      break;
  }
  return u"WebSocketState.error(message: "_s + message_ + u", isAuthError: "_s +
         (isAuthError_ ? u"true"_s : u"false"_s) + u')';
}

WebSocketState WebSocketNotifier::build() {
  service_ = ref().read(services::websocketServiceProvider);
  return WebSocketState::disconnected();
}

namespace {

// An empty task cannot be awaited.
kit::Task<> nothing() { co_return; }

}  // namespace

kit::Task<> WebSocketNotifier::connect(Guest guest) {
  if (!state().isBusy()) return open(std::move(guest));
  if (guest.chatToken.isEmpty() || guest.chatToken == chatToken_) return nothing();
  return reopen(std::move(guest));
}

kit::Task<> WebSocketNotifier::connectAsUser() { return state().isBusy() ? reopen({}) : open({}); }

// The service sees the old line end before the new one begins.
kit::Task<> WebSocketNotifier::reopen(Guest guest) {
  const auto kept = self();
  const auto request = requests_.next();
  chatToken_ = guest.chatToken;
  service_->disconnect(true);
  co_await kit::sleep(*ref().read(kit::clockProvider), 300ms);
  if (alive() && request.current()) co_await open(std::move(guest));
}

kit::Task<> WebSocketNotifier::open(Guest guest) {
  const auto kept = self();
  requests_.next();
  chatToken_ = guest.chatToken;
  publish(WebSocketState::connecting());
  co_await service_->connectAuthenticated(std::move(guest), events());
}

void WebSocketNotifier::disconnect() {
  requests_.next();
  chatToken_.clear();
  service_->disconnect();
  publish(WebSocketState::disconnected());
}

services::WebSocketService::Events WebSocketNotifier::events() {
  const auto weak = std::weak_ptr(std::static_pointer_cast<WebSocketNotifier>(shared_from_this()));
  const auto publishing = [weak](auto next) {
    return [weak, next](const auto&... frame) {
      if (const auto holder = weak.lock()) holder->publish(next(*holder, frame...));
    };
  };
  return {
      .authError = publishing([](const auto&) {
        return WebSocketState::error(u"Authentication failed - please login again"_s, true);
      }),
      .connected = publishing([](const WebSocketNotifier& holder) {
        return WebSocketState::connected(holder.reconnectionAttempts());
      }),
      .disconnected = publishing([](const auto&) { return WebSocketState::disconnected(); }),
      .error = publishing([](const auto&, const QString& reason) {
        return WebSocketState::error(reason.isEmpty() ? u"Unknown WebSocket error"_s : reason);
      }),
  };
}

void WebSocketNotifier::publish(WebSocketState next) {
  if (alive()) setState(std::move(next));
}

kit::Subscription WebSocketNotifier::subscribe(const QString& destination,
                                               services::WebSocketService::FrameHandler handler) {
  return service_->subscribe(destination, std::move(handler));
}

bool WebSocketNotifier::send(const kit::Json& payload, const QString& destination) {
  return service_->send(payload, destination);
}

const kit::NotifierProvider<WebSocketNotifier> webSocketNotifierProvider{"webSocket",
                                                                         kit::Keep::always};
const kit::Cell<QString> sessionChatTokenProvider{"sessionChatToken"};

}  // namespace providers
