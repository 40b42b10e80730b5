#include "providers/room_page/room_page.h"

#include "core/session_flags.h"
#include "core/utils/server_time.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "kit/text.h"
#include "providers/account/auth_notifier.h"
#include "providers/devices/device_switching.h"
#include "providers/joining/room_guards.h"
#include "providers/meetings/meeting_details.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/own_place.h"
#include "providers/room_session/attendance.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_view/room_view.h"
#include "providers/room_view/view_prefs.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

// A new page opens before the old one is gone: only the newest may touch what they share.
const kit::Cell<int> pagesOpenedProvider{"roomPagesOpened", 0, kit::Keep::always};

}  // namespace

RoomPage::RoomPage(kit::Container& values, RoomScreen& screen, QString meetingId)
    : context(values, screen, std::move(meetingId)), number_(values.read(pagesOpenedProvider) + 1) {
  values.set(pagesOpenedProvider, number_);
  values.holder(roomViewProvider)->reset();
  values.holder(roomViewPrefsProvider)->reset();
  forgetHands(values);

  following_.push_back(
      values.subscribe(meetingDetailsNotifierProvider(context.meetingId),
                       [this](const auto*, const auto&) { context.screen.refresh(); }));
  following_.push_back(values.subscribe(
      roomNotifierProvider,
      [this](const RoomState* previous, const RoomState& next) { roomChanged(previous, next); }));
  following_.push_back(values.subscribe(webSocketNotifierProvider, withEachConnection([this] {
                                          events.subscribe();
                                          if (context.room().isConnected()) askAgain();
                                        }),
                                        kit::Fire::atOnceToo));
  following_.push_back(values.subscribe(attendingProvider, [this](const bool*, bool attends) {
    if (!attends) leaveBehind();
  }));
  following_.push_back(values.subscribe(core::signInEndsProvider,
                                        [this](const auto*, const auto&) { leaving.signedOut(); }));
  exits_ = values.read(roomExitCoordinatorProvider)->registerHandler([this] {
    return leaving.mayLeave();
  });
  recording_.start();
  notices_.start();
  chat_.start();
  panels_.start();
  absent_.start();
  const auto clock = values.read(kit::clockProvider);
  lastTick_ = clock->steadyNow();
  seconds_ = clock->every(1s, [this] { tick(); });
  if (!values.read(core::sessionRevokedProvider)) kit::spawn(flow.join(), u"[room] joining"_s);
}

RoomPage::~RoomPage() {
  pushToTalk.release();
  // The session ends here, not when nobody follows it any more.
  const auto session = context.values.keep(roomNotifierProvider);
  following_.clear();
  const bool newest = isNewest();
  if (newest && !refusals.hasHandedOver()) {
    // He was let in and never came: the host shall not see him waiting.
    if (!flow.connectedAt()) leaving.releaseAdmission();
    leaving.endEverything();
    context.values.set(joinValuesProvider(context.meetingId), {});
  }
  if (newest) {
    leaving.closeChat();
    forgetHands(context.values);
    context.values.holder(roomViewPrefsProvider)->reset();
  }
  context.close();
}

bool RoomPage::isNewest() const { return context.values.read(pagesOpenedProvider) == number_; }

void RoomPage::askAgain() {
  events.askAgain();
  recording_.askAgain();
}

void RoomPage::roomChanged(const RoomState* previous, const RoomState& next) {
  if (!isNewest()) return;
  if (next.isLive()) context.me = context.values.read(ownPlaceProvider).self.identity;
  // A refusal can close the page in the middle of this.
  const auto open = context.life();
  const bool first = next.isConnected() && !flow.connectedAt();
  recording_.roomChanged(previous, next);
  flow.roomChanged(previous, next);
  // A new visit of the media room begins without the roles and recorders that were known.
  if (next.isConnected() && !(previous && previous->isConnected())) askAgain();
  if (const auto* const token = next.token();
      first && token->sessionEndsInSeconds.value_or(0) > 0 && !events.ending())
    events.expectEnd(*token->sessionEndsInSeconds, token->sessionEndReason.value_or(QString()));
  refusals.roomChanged(next);
  if (open) context.screen.refresh();
}

void RoomPage::leaveBehind() {
  using enum data::RoomEnd::Reason;
  const auto view = context.values.holder(roomViewProvider);
  // It would hide that he is out. What he was writing waits until he opens the chat again: then he
  // knows, and keeps it also when one more attempt fails.
  const auto sheet = view->state().sheet;
  if (sheet && !flow.knowsHeIsOut()) view->close(*sheet);
  // Whoever goes on with another device reads there, and raises his hand there. Who sits before
  // this one may be anybody.
  const auto room = context.room();
  const auto* const end = room.end();
  if (!end || (end->reason != displaced && end->reason != joinedElsewhere)) return;
  view->close(RoomPanel::chat);
  context.values.set(localHandRaisedProvider, false);
  showHand(context.values, context.me.value_or(QString()), false);
}

void RoomPage::activated() {
  panels_.withdrawAdmission();
  flow.returned();
}

// Timers stand still while the computer sleeps, the steady clock does not.
void RoomPage::tick() {
  const auto now = context.values.read(kit::clockProvider)->steadyNow();
  const auto since = now - std::exchange(lastTick_, now);
  if (since > 15s)
    kit::spawn(context.values.read(deviceSwitchingProvider)->recoverAudioAfterResume(),
               u"[room] after a sleep"_s);
  context.screen.refresh();
}

QString RoomPage::elapsed() const {
  if (!context.room().isLive()) return {};
  const auto now = core::serverNow(*context.values.read(kit::clockProvider));
  const auto meeting = context.meeting();
  const auto cameAt = flow.connectedAt();
  std::optional<kit::Instant> start = meeting ? meeting->actualStartTime : std::nullopt;
  // It may have begun before its hour, and that of a room to come back to tells nothing.
  if (!start && context.isMeetingStarted() && meeting->hasTimes() && !meeting->isPersonal &&
      !meeting->isRecurringRoom && !meeting->scheduledStartTime.isAfter(cameAt.value_or(now)))
    start = meeting->scheduledStartTime;
  if (!start) start = cameAt;
  if (!start) return u"--:--"_s;
  return kit::durationText(std::max(0s, std::chrono::floor<std::chrono::seconds>(now - *start)),
                           u"00:00:00");
}

}  // namespace providers
