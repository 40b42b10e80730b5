#include "providers/room_session/room_reconnect_controller.h"

#include <algorithm>

#include <QGuiApplication>

#include "kit/state/basics.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/end_rules.h"
#include "providers/room_session/meeting_channel.h"
#include "providers/room_session/room_notifier.h"
#include "services/realtime/connectivity.h"
#include "services/realtime/reachability_service.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr kit::Duration firstBackoff = 2s;
constexpr kit::Duration longestBackoff = 8s;
constexpr kit::Duration shortestPause = 2s;  // between two attempts, also while a join still runs
constexpr int maxDuplicateRetries = 2;

}  // namespace

RoomReconnectStatus RoomReconnectController::build() {
  ref().listen(services::connectivityProvider,
               [this](const auto*, const services::Connectivity& reading) {
                 if (!active()) return;
                 if (services::isOffline(reading))
                   setPhase(RoomReconnectPhase::waitingForNetwork);
                 else
                   retrySoon();
               });
  ref().onDispose([this] { teardown(); });
  return {};
}

void RoomReconnectController::start(const QString& meetingId) {
  if (active()) return;
  meetingId_ = meetingId;
  deadline_ = now() + window;
  backoff_ = firstBackoff;
  lastAttempt_.reset();
  duplicateRetries_ = 0;
  busy_ = false;
  windows_.next();
  setState({RoomReconnectPhase::reconnecting, window, 0});

  resuming_ = std::make_unique<QObject>();
  QObject::connect(qGuiApp, &QGuiApplication::applicationStateChanged, resuming_.get(),
                   [this](Qt::ApplicationState state) {
                     if (state == Qt::ApplicationActive) retrySoon();
                   });
  countdown_ = ref().read(kit::clockProvider)->every(1s, [this] { tick(); });
  schedule(0s);
}

void RoomReconnectController::restart(const QString& meetingId) {
  teardown();
  start(meetingId);
}

void RoomReconnectController::stop() {
  teardown();
  setState({});
}

// --- Attempts ---

void RoomReconnectController::schedule(kit::Duration delay) {
  next_ = ref().read(kit::clockProvider)->after(delay, [this] { attempt().detach(); });
}

void RoomReconnectController::retrySoon() {
  if (!active() || busy_) return;
  backoff_ = firstBackoff;
  const auto since = lastAttempt_ ? now() - *lastAttempt_ : shortestPause;
  schedule(std::max(kit::Duration(0), shortestPause - since));
}

kit::Task<> RoomReconnectController::attempt() {
  const auto kept = self();
  if (!active() || busy_) co_return;
  const auto room = ref().read(roomNotifierProvider);
  if (room.isConnected()) co_return stop();
  if (room.isConnecting() || room.isReconnecting()) co_return schedule(shortestPause);

  busy_ = true;
  lastAttempt_ = now();
  const auto mine = windows_.current();
  const auto reachability = ref().read(services::reachabilityServiceProvider);
  const bool reachable = co_await reachability->isBackendReachable();
  if (!alive() || !mine.current()) co_return;
  if (active() && reachable) {
    setState({RoomReconnectPhase::reconnecting, remaining(), state().attempt + 1});
    // However long it takes: there is never a second attempt beside it.
    const auto session = ref().holder(roomNotifierProvider);
    co_await session->reconnectToLastMeeting();
    if (!alive() || !mine.current()) co_return;
    busy_ = false;
    co_return judge();
  }
  busy_ = false;
  if (!active()) co_return;
  setPhase(RoomReconnectPhase::waitingForNetwork);
  schedule(nextBackoff());
}

// What the last attempt has brought, even when the minute is over by now.
void RoomReconnectController::judge() {
  const auto room = ref().read(roomNotifierProvider);
  if (room.isConnected()) {
    restoreChannel();
    return stop();
  }
  if (!active()) return;
  const auto* const end = room.end();
  if (!end || comesBackByItself(*end)) return schedule(nextBackoff());
  // The service may still hold the lost session for a moment.
  const bool isOwnShadow = end->reason == data::RoomEnd::Reason::displaced;
  if (!isOwnShadow || duplicateRetries_++ == maxDuplicateRetries) return stop();
  schedule(shortestPause);
}

void RoomReconnectController::restoreChannel() {
  if (!ref().read(webSocketNotifierProvider).isBusy())
    openMeetingChannel(ref(), meetingId_).detach();
}

kit::Duration RoomReconnectController::nextBackoff() {
  backoff_ = std::min(longestBackoff, backoff_ * 8 / 5);
  const int spread = static_cast<int>(ref().read(kit::randomProvider)->fraction() * 751);
  return backoff_ + std::chrono::milliseconds(spread);
}

// --- The window ---

kit::Duration RoomReconnectController::now() const {
  return ref().read(kit::clockProvider)->monotonic();
}

kit::Duration RoomReconnectController::remaining() const {
  return deadline_ ? std::max(kit::Duration(0), *deadline_ - now()) : kit::Duration(0);
}

void RoomReconnectController::setPhase(RoomReconnectPhase phase) {
  if (state().phase != phase) setState({phase, remaining(), state().attempt});
}

void RoomReconnectController::tick() {
  if (remaining() > kit::Duration(0))
    return setState({state().phase, remaining(), state().attempt});
  teardown();
  ref().holder(roomNotifierProvider)->givenUp();
  setState({RoomReconnectPhase::exhausted});
}

void RoomReconnectController::teardown() {
  deadline_.reset();
  busy_ = false;
  next_.cancel();
  countdown_.cancel();
  resuming_.reset();
}

const kit::NotifierProvider<RoomReconnectController> roomReconnectControllerProvider{
    "roomReconnect", kit::Keep::always};

}  // namespace providers
