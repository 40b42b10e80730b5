#include "services/realtime/websocket_service.h"

#include <algorithm>
#include <array>
#include <cmath>

#include <QRegularExpression>

#include "config/env_config.h"
#include "core/network/access_token.h"
#include "core/network/api_client.h"
#include "core/utils/server_time.h"
#include "kit/jwt.h"
#include "kit/log.h"
#include "kit/redact.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace services {
namespace {

using StompHeaders = QList<std::pair<QString, QString>>;

// A line that holds for so long is a good one.
constexpr kit::Duration provenAfter = 5s;

kit::Duration reconnectDelay(int attempts) {
  constexpr double first = 500, longest = 10000, growth = 1.5;
  return std::chrono::milliseconds(
      static_cast<int>(std::min(longest, first * std::pow(growth, attempts))));
}

// Of what was refused so often.
kit::Duration pauseAfter(int refusals) {
  constexpr kit::Duration first = 1s, longest = 10min;
  return std::min(longest, first * (1 << 2 * std::min(refusals - 1, 5)));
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

// Some services write the reason into the body, some into a header.
QString reasonOf(const StompFrame& error) {
  return error.body.isEmpty() ? error.header(u"message") : error.body;
}

bool isAuthFailure(const StompFrame& error) {
  return std::ranges::any_of(std::array{error.body, error.header(u"message")},
                             [](const auto& text) {
                               return text.contains(u"Unauthorized") || text.contains(u"401") ||
                                      text.contains(u"Authentication");
                             });
}

QString subscriptionId(int id) { return u"sub-"_s + QString::number(id); }

}  // namespace

WebSocketService::WebSocketService(std::shared_ptr<StorageService> storage,
                                   std::shared_ptr<kit::Clock> clock, RenewSession renewSession)
    : storage_(std::move(storage)),
      clock_(clock),
      renewSession_(std::move(renewSession)),
      eventHandler_(clock) {}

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
  const bool isSame = guest == guest_;
  guest_ = std::move(guest);
  events_ = std::move(events);
  // Whoever asks sooner than planned is refused again.
  if (isSame && isRefused_) co_return;
  if (!isSame) startAfresh();
  co_await open();
}

// One attempt. The token is read anew each time, for it may have been renewed since the last.
kit::Task<> WebSocketService::open() {
  const auto kept = shared_from_this();
  const auto opening = opening_.next();
  retry_.cancel();
  connection_.reset();
  isRefused_ = false;
  state_ = WsConnectionState::connecting;
  std::optional<QString> token;
  try {
    token = co_await freshToken();
  } catch (...) {
    kit::logError(u"The access token cannot be read: "_s + kit::currentErrorText());
    if (opening.current()) onEnded(u"no access to the token"_s);
    co_return;
  }
  if (!opening.current()) co_return;

  const bool hasToken = token && !token->isEmpty();
  if (signedIn_ && !hasToken) {
    // The user's session has ended. That makes no guest of him.
    kit::logInfo(u"[wr-diag] WS stays closed: there is nobody to speak for"_s);
    state_ = WsConnectionState::disconnected;
    if (const auto disconnected = events_.disconnected) disconnected();
    co_return;
  }
  signedIn_ = hasToken;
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

// Not every service says that it is the token's age that it refuses, and some only hang up.
kit::Task<std::optional<QString>> WebSocketService::freshToken() {
  const auto kept = shared_from_this();
  const auto token = co_await storage_->getAccessToken();
  const bool isOld =
      token && kit::jwtClaims(*token) && core::isJwtExpired(*token, core::serverNow(*clock_));
  if (!isOld) co_return token;
  try {
    co_await renewSession_();
  } catch (const std::exception&) {
    kit::logInfo(u"[wr-diag] WS has no newer token: "_s + kit::currentErrorText());
  }
  co_return co_await storage_->getAccessToken();
}

void WebSocketService::disconnect(bool preserveSubscriptions) {
  kit::logInfo(u"Disconnecting WebSocket"_s);
  if (!preserveSubscriptions) {
    listeners_.clear();
    signedIn_ = false;
  }
  opening_.next();
  retry_.cancel();
  connection_.reset();
  state_ = WsConnectionState::disconnected;
  startAfresh();
}

// Somebody else may be allowed more.
void WebSocketService::startAfresh() {
  proof_.cancel();
  attempts_ = 0;
  isUp_ = isUnproven_ = isRefused_ = false;
  refusals_.clear();
}

void WebSocketService::onConnected() {
  kit::logInfo(u"[wr-diag] WS onConnect, subscriptions: "_s + QString::number(listeners_.size()));
  state_ = WsConnectionState::connected;
  isUp_ = true;
  // Lines that go as soon as they have come are asked for ever less often.
  if (std::exchange(isUnproven_, true)) ++attempts_;
  proveLine();
  for (auto& listener : listeners_) sendSubscribe(listener);
  if (const auto connected = events_.connected) connected();
}

void WebSocketService::proveLine() {
  proof_ = clock_->after(provenAfter, [this] {
    isUnproven_ = false;
    attempts_ = 0;
    const auto heard = std::erase_if(refusals_, [](const auto& one) { return !one.second.pause; });
    // What they told until now has reached nobody.
    if (const auto connected = events_.connected; heard > 0 && connected) connected();
  });
}

void WebSocketService::onFrame(const StompFrame& frame) {
  if (frame.command == u"MESSAGE") return deliver(frame);
  if (frame.command == u"ERROR") return onError(frame);
  if (frame.command == u"RECEIPT") return onReceipt(frame);
  kit::logWarning(u"Unhandled frame: "_s + frame.command);
}

void WebSocketService::onReceipt(const StompFrame& frame) {
  for (auto& listener : listeners_)
    if (subscriptionId(listener.id) == frame.header(u"receipt-id")) listener.isConfirmed = true;
}

void WebSocketService::onError(const StompFrame& frame) {
  state_ = WsConnectionState::error;
  isRefused_ = true;
  proof_.cancel();
  kit::logError(u"STOMP error: "_s + kit::redactSecrets(reasonOf(frame)));
  if (const QString refused = refusedBy(frame); !refused.isEmpty()) postpone(refused);
  const auto events = events_;
  const bool mustSignIn = signedIn_ && isAuthFailure(frame);
  if (events.error) events.error(reasonOf(frame));
  if (mustSignIn && events.authError) events.authError();
}

void WebSocketService::postpone(const QString& destination) {
  auto& refusal = refusals_[destination];
  const auto pause = pauseAfter(++refusal.times);
  kit::logWarning(u"Refused, and left out for %1 s: %2"_s.arg(pause / 1s).arg(destination));
  refusal.pause = clock_->after(pause, [this, destination] {
    refusals_[destination].pause.reset();
    if (!isConnected()) return;
    proveLine();
    for (auto& listener : listeners_)
      if (listener.destination == destination) sendSubscribe(listener);
  });
}

bool WebSocketService::isPostponed(const QString& destination) const {
  const auto refusal = refusals_.find(destination);
  return refusal != refusals_.end() && refusal->second.pause;
}

// The destination that an error is about: one that it names, or else the next of a service that
// confirms them one after the other. Empty when it is about something else.
QString WebSocketService::refusedBy(const StompFrame& error) const {
  const auto first = [this](const auto& isMeant) {
    const auto found = std::ranges::find_if(listeners_, isMeant);
    return found == listeners_.end() ? QString() : found->destination;
  };
  if (const QString id = error.header(u"receipt-id"); !id.isEmpty())
    return first([&](const Listener& one) { return subscriptionId(one.id) == id; });
  static const QRegularExpression betweenWords(u"[\\s'\"]+"_s);
  const auto words = (error.header(u"message") + u' ' + error.body).split(betweenWords);
  const auto isNamed = [&](const Listener& one) { return words.contains(one.destination); };
  if (const QString named = first(isNamed); !named.isEmpty()) return named;
  if (std::ranges::none_of(listeners_, &Listener::isConfirmed)) return {};
  return first(
      [this](const Listener& one) { return !one.isConfirmed && !isPostponed(one.destination); });
}

void WebSocketService::onEnded(const QString& reason) {
  const bool dropped = state_ == WsConnectionState::connected;
  proof_.cancel();
  if (!std::exchange(isUp_, false)) ++attempts_;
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
  const int id = ++lastId_;
  listeners_ += Listener{id, destination, std::move(handler)};
  kit::logInfo((isConnected() ? u"[wr-diag] WS subscribe LIVE dest="_s
                              : u"[wr-diag] WS subscribe DEFERRED (not connected) dest="_s) +
               destination);
  if (isConnected()) sendSubscribe(listeners_.last());
  return kit::Subscription([weak = weak_from_this(), id] {
    if (const auto service = weak.lock()) service->unsubscribe(id);
  });
}

void WebSocketService::sendSubscribe(Listener& listener) {
  listener.isConfirmed = false;
  if (isPostponed(listener.destination)) return;
  const QString id = subscriptionId(listener.id);
  connection_->send({u"SUBSCRIBE"_s,
                     {{u"id"_s, id}, {u"destination"_s, listener.destination}, {u"receipt"_s, id}},
                     {}});
}

void WebSocketService::unsubscribe(int id) {
  const auto listener = std::ranges::find(listeners_, id, &Listener::id);
  if (listener == listeners_.end()) return;
  const bool isKnown = !isPostponed(listener->destination);
  listeners_.erase(listener);
  if (isKnown && isConnected())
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
      const auto client = ref.read(core::apiClientProvider);
      return std::make_shared<WebSocketService>(ref.read(storageServiceProvider),
                                                ref.read(kit::clockProvider),
                                                [client] { return client->renewSession(); });
    }};

}  // namespace services
