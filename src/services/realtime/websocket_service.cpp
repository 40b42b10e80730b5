#include "services/realtime/websocket_service.h"

#include <algorithm>
#include <cmath>

#include "config/env_config.h"
#include "kit/log.h"
#include "kit/redact.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace services {
namespace {

using StompHeaders = QList<std::pair<QString, QString>>;

kit::Duration reconnectDelay(int attempts) {
  constexpr double first = 500, longest = 10000, growth = 1.5;
  return std::chrono::milliseconds(
      static_cast<int>(std::min(longest, first * std::pow(growth, attempts))));
}

StompHeaders headersOf(const WebSocketService::Guest& guest) {
  StompHeaders headers;
  for (const auto& [name, value] : StompHeaders{{u"X-Meeting-Id"_s, guest.meetingId},
                                                {u"X-Guest-Name"_s, guest.guestName},
                                                {u"X-Participant-Id"_s, guest.participantId},
                                                {u"X-Chat-Token"_s, guest.chatToken}})
    if (!value.isEmpty()) headers.emplace_back(name, value);
  return headers;
}

bool isAuthFailure(const QString& body) {
  return body.contains(u"Unauthorized") || body.contains(u"401") ||
         body.contains(u"Authentication");
}

QString subscriptionId(int id) { return u"sub-"_s + QString::number(id); }

}  // namespace

WebSocketService::WebSocketService(std::shared_ptr<StorageService> storage,
                                   std::shared_ptr<kit::Clock> clock)
    : storage_(std::move(storage)), clock_(clock), eventHandler_(clock) {}

kit::Task<> WebSocketService::connectAuthenticated(Guest guest, Events events) {
  const auto kept = shared_from_this();
  if (state_ == WsConnectionState::connected) {
    kit::logWarning(u"WebSocket already connected"_s);
    co_return;
  }
  if (state_ == WsConnectionState::connecting && guest == guest_) {
    kit::logDebug(u"WebSocket already connecting"_s);
    co_return;
  }
  guest_ = std::move(guest);
  events_ = std::move(events);
  co_await open();
}

// One attempt. The token is read anew each time, for it may have been renewed since the last.
kit::Task<> WebSocketService::open() {
  const auto kept = shared_from_this();
  const auto opening = opening_.next();
  retry_.cancel();
  connection_.reset();
  state_ = WsConnectionState::connecting;
  std::optional<QString> token;
  try {
    token = co_await storage_->getAccessToken();
  } catch (...) {
    kit::logError(u"The access token cannot be read: "_s + kit::currentErrorText());
    if (opening.current()) onEnded(u"no access to the token"_s);
    co_return;
  }
  if (!opening.current()) co_return;

  signedIn_ = token && !token->isEmpty();
  const QString url = config::EnvConfig::current().wsBaseUrl;
  kit::logInfo(u"Connecting to WebSocket: "_s + url + (signedIn_ ? u" as user"_s : u" as guest"_s));
  connection_ = std::make_unique<StompConnection>(
      url,
      signedIn_ ? StompHeaders{{u"Authorization"_s, u"Bearer "_s + *token}} : headersOf(guest_),
      clock_,
      StompConnection::Events{[this] { onConnected(); },
                              [this](const StompFrame& frame) { onFrame(frame); },
                              [this](const QString& reason) { onEnded(reason); }});
}

void WebSocketService::disconnect(bool preserveSubscriptions) {
  kit::logInfo(u"Disconnecting WebSocket"_s);
  if (!preserveSubscriptions) listeners_.clear();
  opening_.next();
  retry_.cancel();
  connection_.reset();
  state_ = WsConnectionState::disconnected;
  attempts_ = 0;
}

void WebSocketService::onConnected() {
  kit::logInfo(u"[wr-diag] WS onConnect, subscriptions: "_s + QString::number(listeners_.size()));
  state_ = WsConnectionState::connected;
  attempts_ = 0;
  for (const auto& listener : std::as_const(listeners_)) sendSubscribe(listener);
  if (const auto connected = events_.connected) connected();
}

void WebSocketService::onFrame(const StompFrame& frame) {
  if (frame.command == u"MESSAGE") return deliver(frame);
  if (frame.command == u"ERROR") return onError(frame);
  kit::logWarning(u"Unhandled frame: "_s + frame.command);
}

void WebSocketService::onError(const StompFrame& frame) {
  state_ = WsConnectionState::error;
  kit::logError(u"STOMP error: "_s + kit::redactSecrets(frame.body));
  const auto events = events_;
  const bool refused = signedIn_ && isAuthFailure(frame.body);
  if (events.error) events.error(frame);
  if (refused && events.authError) events.authError();
}

void WebSocketService::onEnded(const QString& reason) {
  const bool dropped = state_ == WsConnectionState::connected;
  if (!dropped) ++attempts_;
  state_ = dropped ? WsConnectionState::disconnected : WsConnectionState::error;
  kit::logWarning(u"[wr-diag] WS ended: "_s + kit::redactSecrets(reason));
  retry();
  if (const auto disconnected = events_.disconnected; dropped && disconnected) disconnected();
}

void WebSocketService::retry() {
  const auto delay = reconnectDelay(attempts_);
  retry_ = clock_->after(delay, [this] {
    kit::logInfo(u"Reconnection attempt #"_s + QString::number(attempts_));
    open().detach();
  });
}

kit::Subscription WebSocketService::subscribe(const QString& destination, FrameHandler handler) {
  const Listener listener{++lastId_, destination, std::move(handler)};
  listeners_ += listener;
  kit::logInfo((isConnected() ? u"[wr-diag] WS subscribe LIVE dest="_s
                              : u"[wr-diag] WS subscribe DEFERRED (not connected) dest="_s) +
               destination);
  if (isConnected()) sendSubscribe(listener);
  return kit::Subscription([weak = weak_from_this(), id = listener.id] {
    if (const auto service = weak.lock()) service->unsubscribe(id);
  });
}

void WebSocketService::sendSubscribe(const Listener& listener) {
  connection_->send(
      {u"SUBSCRIBE"_s,
       {{u"id"_s, subscriptionId(listener.id)}, {u"destination"_s, listener.destination}},
       {}});
}

void WebSocketService::unsubscribe(int id) {
  const bool known = listeners_.removeIf([id](const auto& l) { return l.id == id; }) > 0;
  if (known && isConnected())
    connection_->send({u"UNSUBSCRIBE"_s, {{u"id"_s, subscriptionId(id)}}, {}});
}

void WebSocketService::deliver(const StompFrame& message) {
  const QString id = message.header(u"subscription");
  const auto listener = std::find_if(listeners_.begin(), listeners_.end(),
                                     [&](const auto& l) { return subscriptionId(l.id) == id; });
  if (listener == listeners_.end())
    return kit::logDebug(u"A message for a subscription that has ended"_s);
  const auto handler = listener->handler;
  try {
    handler(message);
  } catch (...) {
    kit::logError(u"A message on "_s + message.header(u"destination") +
                  u" could not be handled: "_s + kit::currentErrorText());
  }
}

bool WebSocketService::send(const kit::Json& payload, const QString& destination) {
  if (!isConnected()) {
    kit::logWarning(u"Cannot send: WebSocket not connected"_s);
    return false;
  }
  const QString body = payload.is_string() ? payload.get<QString>() : kit::toJsonText(payload);
  if (kit::logs(kit::LogLevel::debug))
    kit::logDebug(u"Sending to "_s + destination + u": "_s +
                  kit::toJsonText(kit::redactSecrets(payload)));
  return connection_->send({u"SEND"_s, {{u"destination"_s, destination}}, body});
}

const kit::Provider<std::shared_ptr<WebSocketService>> websocketServiceProvider{
    "websocketService", [](kit::Ref ref) {
      return std::make_shared<WebSocketService>(ref.read(storageServiceProvider),
                                                ref.read(kit::clockProvider));
    }};

}  // namespace services
