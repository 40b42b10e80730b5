#include "providers/room_page/join_flow.h"

#include "core/utils/server_time.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/joining/join_values.h"
#include "providers/meetings/recent_meetings.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/end_rules.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_session/room_reconnect_controller.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr int channelAttempts = 12;

}  // namespace

kit::Task<> JoinFlow::join() {
  const auto open = context_.life();
  auto entered = context_.entered();
  const auto meeting = context_.meeting();
  if (!entered.passcode && meeting) entered.passcode = meeting->meetingPassword;
  const auto session = context_.values.holder(roomNotifierProvider);
  co_await session->connect(context_.meetingId, entered.guestName, entered.passcode);
  if (open) co_await ensureChannel();
}

kit::Task<> JoinFlow::retryWithTakeover() {
  const auto open = context_.life();
  const auto session = context_.values.holder(roomNotifierProvider);
  isChosen_ = true;
  co_await session->retryJoinWithTakeover();
  if (open) co_await ensureChannel();
}

kit::Task<> JoinFlow::retryWithPasscode(QString passcode) {
  const auto open = context_.life();
  auto entered = context_.entered();
  entered.passcode = passcode;
  context_.values.set(joinValuesProvider(context_.meetingId), entered);
  const auto session = context_.values.holder(roomNotifierProvider);
  co_await session->retryJoinWithPasscode(passcode);
  if (open) co_await ensureChannel();
}

kit::Task<> JoinFlow::ensureChannel() {
  const auto open = context_.life();
  const auto clock = context_.values.read(kit::clockProvider);
  for (int attempt = 0; attempt < channelAttempts; ++attempt) {
    co_await context_.openChannel();
    if (!open || context_.values.read(webSocketNotifierProvider).isConnected()) co_return;
    co_await kit::sleep(*clock, 500ms);
    if (!open) co_return;
  }
}

// --- Back in ---

kit::Task<> JoinFlow::enterAgain(kit::Task<> joining) {
  const auto open = context_.life();
  co_await std::move(joining);
  if (open && !context_.values.read(webSocketNotifierProvider).isBusy())
    co_await context_.openChannel();
}

kit::Task<> JoinFlow::rejoin() {
  const auto state = context_.room();
  if (state.isLive() || state.isConnecting()) co_return;
  const auto open = context_.life();
  knowsHeIsOut_ = false;
  context_.screen.showToast(l10n::texts().room_tryingRejoin());
  co_await enterAgain(context_.values.holder(roomNotifierProvider)->retryJoin());
  if (!open) co_return;
  const auto room = context_.room();
  if (room.end() && comesBackByItself(*room.end()))
    context_.values.holder(roomReconnectControllerProvider)->restart(context_.meetingId);
}

void JoinFlow::returned() {
  const auto room = context_.room();
  if (!room.end() || !comesBackByItself(*room.end())) return;
  if (context_.values.read(roomReconnectControllerProvider).isTrying()) return;
  knowsHeIsOut_ = true;
  const auto session = context_.values.holder(roomNotifierProvider);
  kit::spawn(enterAgain(session->reconnectToLastMeeting()), u"[room] joining again"_s);
}

// Whom another device displaces stays away, or they would displace each other in turn. The device
// that the user has chosen comes back once: the other one may only have slept meanwhile, and learns
// from the service too late that it is not wanted any more.
bool JoinFlow::comesBackAfter(const data::RoomEnd& end) {
  return comesBackByItself(end) ||
         (end.reason == data::RoomEnd::Reason::displaced && std::exchange(isChosen_, false));
}

// --- Arriving ---

void JoinFlow::roomChanged(const RoomState*, const RoomState& next) {
  if (!next.isConnected()) return;
  knowsHeIsOut_ = false;
  context_.values.holder(roomReconnectControllerProvider)->stop();
  if (!connectedAt_) arrived();
}

void JoinFlow::arrived() {
  const auto clock = context_.values.read(kit::clockProvider);
  connectedAt_ = core::serverNow(*clock);
  const auto meeting = context_.meeting();
  data::RecentMeeting visit{.meetingUuid = context_.meetingId,
                            .title = context_.title(),
                            .joinedAt = clock->now(),
                            .wasGuest = !context_.isSignedIn(),
                            .guestDisplayName = context_.entered().guestName};
  if (meeting) visit.publicJoinId = meeting->publicJoinId();
  context_.values.holder(recentMeetingsNotifierProvider)->add(visit);
}

}  // namespace providers
