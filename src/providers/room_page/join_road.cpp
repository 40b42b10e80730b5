#include "providers/room_page/join_road.h"

#include "core/utils/server_time.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/joining/join_values.h"
#include "providers/meetings/recent_meetings.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_session/room_reconnect_controller.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr int channelAttempts = 12;

}  // namespace

kit::Task<> JoinRoad::join() {
  const auto open = desk_.life();
  auto entered = desk_.entered();
  const auto meeting = desk_.meeting();
  if (!entered.passcode && meeting) entered.passcode = meeting->meetingPassword;
  const auto session = desk_.values.holder(roomNotifierProvider);
  co_await session->connect(desk_.meetingId, entered.guestName, entered.passcode);
  if (open) co_await ensureChannel();
}

kit::Task<> JoinRoad::retryWithTakeover() {
  const auto open = desk_.life();
  const auto session = desk_.values.holder(roomNotifierProvider);
  isChosen_ = true;
  co_await session->retryJoinWithTakeover();
  if (open) co_await ensureChannel();
}

kit::Task<> JoinRoad::retryWithPasscode(QString passcode) {
  const auto open = desk_.life();
  auto entered = desk_.entered();
  entered.passcode = passcode;
  desk_.values.set(joinValuesProvider(desk_.meetingId), entered);
  const auto session = desk_.values.holder(roomNotifierProvider);
  co_await session->retryJoinWithPasscode(passcode);
  if (open) co_await ensureChannel();
}

kit::Task<> JoinRoad::ensureChannel() {
  const auto open = desk_.life();
  const auto clock = desk_.values.read(kit::clockProvider);
  for (int attempt = 0; attempt < channelAttempts; ++attempt) {
    co_await desk_.openChannel();
    if (!open || desk_.values.read(webSocketNotifierProvider).isConnected()) co_return;
    co_await kit::sleep(*clock, 500ms);
    if (!open) co_return;
  }
}

// --- Back in ---

kit::Task<> JoinRoad::enterAgain() {
  const auto open = desk_.life();
  const auto session = desk_.values.holder(roomNotifierProvider);
  co_await session->reconnectToLastMeeting();
  if (open && !desk_.values.read(webSocketNotifierProvider).isBusy()) co_await desk_.openChannel();
}

kit::Task<> JoinRoad::rejoin() {
  const auto state = desk_.room();
  if (state.isLive() || state.isConnecting()) co_return;
  const auto open = desk_.life();
  desk_.screen.toast(l10n::texts().room_tryingRejoin());
  co_await enterAgain();
  if (open && !desk_.room().isConnected())
    desk_.values.holder(roomReconnectControllerProvider)->restart(desk_.meetingId);
}

void JoinRoad::returned() {
  if (!isRetryableDrop(desk_.room())) return;
  using enum RoomReconnectPhase;
  const auto phase = desk_.values.read(roomReconnectControllerProvider).phase;
  if (phase != reconnecting && phase != waitingForNetwork)
    kit::spawn(enterAgain(), u"[room] joining again"_s);
}

// Whom another device displaces stays away, or they would displace each other in turn. The device
// that the user has chosen comes back once: the other one may only have slept meanwhile, and learns
// from the service too late that it is not wanted any more.
bool JoinRoad::comesBackAfter(const RoomState& end) {
  return isRetryableDrop(end) ||
         (end.errorMessage() == u"duplicate_meeting_session" && std::exchange(isChosen_, false));
}

bool isRetryableDrop(const RoomState& state) {
  const QString& error = state.errorMessage();
  return state.isError() && !error.contains(u"Incorrect meeting password") &&
         !error.contains(u"Too many incorrect password") && !error.startsWith(u"already_joined") &&
         error != u"meeting_ended_by_host" && error != u"removed_from_meeting_by_host" &&
         error != u"duplicate_meeting_session";
}

// --- Arriving ---

void JoinRoad::roomChanged(const RoomState*, const RoomState& next) {
  if (!next.isConnected()) return;
  desk_.values.holder(roomReconnectControllerProvider)->stop();
  if (!connectedAt_) arrived();
}

void JoinRoad::arrived() {
  const auto clock = desk_.values.read(kit::clockProvider);
  connectedAt_ = core::serverNow(*clock);
  const auto meeting = desk_.meeting();
  data::RecentMeeting visit{.meetingUuid = desk_.meetingId,
                            .title = desk_.title(),
                            .joinedAt = clock->now(),
                            .wasGuest = !desk_.isSignedIn(),
                            .guestDisplayName = desk_.entered().guestName};
  if (meeting) visit.publicJoinId = meeting->publicJoinId();
  desk_.values.holder(recentMeetingsNotifierProvider)->add(visit);
}

}  // namespace providers
