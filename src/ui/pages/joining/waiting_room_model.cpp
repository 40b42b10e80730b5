#include "waiting_room_model.h"

#include "core/utils/server_time.h"
#include "kit/state/basics.h"
#include "kit/uri.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/choices/switches.h"
#include "providers/joining/join_values.h"
#include "providers/joining/room_guards.h"
#include "providers/joining/waiting_room.h"
#include "providers/meetings/meeting_actions.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/end_rules.h"
#include "services/notifications/notifications.h"
#include "ui/meeting_entry/start_failure.h"

using namespace Qt::StringLiterals;

namespace ui {

using providers::WaitingRoomState;
using Texts = l10n::AppLocalizations;

// The first one that fits.
const WaitingRoomModel::Card WaitingRoomModel::cards[] = {
    {[](const WaitingRoomState&, bool mayStart) { return mayStart; },
     &Texts::meeting_notStartedTitle, &Texts::meeting_notStartedWaitSub, "clock", false,
     &Texts::meeting_startMeeting, &WaitingRoomModel::startAsHost},
    {[](const WaitingRoomState& s, bool) { return s.deniedReason == u"sign_in_required"; },
     &Texts::waiting_signInRequiredTitle, &Texts::waiting_signInRequiredSubtitle, "lock", false,
     &Texts::authSignIn, &WaitingRoomModel::signIn},
    {[](const WaitingRoomState& s, bool) { return s.deniedReason == u"ended"; },
     &Texts::room_meetingEndedTitle, &Texts::room_hostEndedMeeting, "calendar-x", false,
     &Texts::waitingLeave2, &WaitingRoomModel::leave},
    {[](const WaitingRoomState& s, bool) { return s.deniedReason == u"expired"; },
     &Texts::room_cantJoinTitle, &Texts::room_linkExpired, "calendar-x", false,
     &Texts::waitingLeave2, &WaitingRoomModel::leave},
    {[](const WaitingRoomState& s, bool) { return s.deniedReason == u"cancelled"; },
     &Texts::room_cantJoinTitle, &Texts::meeting_hasBeenCancelled, "calendar-x", false,
     &Texts::waitingLeave2, &WaitingRoomModel::leave},
    {[](const WaitingRoomState& s, bool) { return s.isDenied(); }, &Texts::waitingDeniedTitle,
     &Texts::waitingDeniedSubtitle, "prohibit", false, &Texts::waitingLeave2,
     &WaitingRoomModel::leave},
    {[](const WaitingRoomState& s, bool) { return s.isAdmitted(); }, &Texts::waitingAdmittedTitle,
     &Texts::waitingAdmittedSubtitle, "check-circle", true, &Texts::waitingJoinNow,
     &WaitingRoomModel::enter},
    {[](const WaitingRoomState& s, bool) { return s.isUnanswered; }, &Texts::waitingTitle,
     &Texts::meeting_serviceUnreachable, "clock-countdown", true, &Texts::waitingLeave,
     &WaitingRoomModel::leave},
    {[](const WaitingRoomState& s, bool) { return s.isNotStarted; },
     &Texts::meeting_notStartedTitle, &Texts::meeting_notStartedWaitSub, "clock", true,
     &Texts::waitingLeave, &WaitingRoomModel::leave},
    {[](const WaitingRoomState&, bool) { return true; }, &Texts::waitingTitle,
     &Texts::waitingSubtitle, "clock-countdown", true, &Texts::waitingLeave,
     &WaitingRoomModel::leave},
};

WaitingRoomModel::WaitingRoomModel() {}

WaitingRoomState WaitingRoomModel::state() const {
  return container().read(providers::waitingRoomNotifierProvider);
}

const WaitingRoomModel::Card& WaitingRoomModel::card() const {
  const auto state = this->state();
  const bool mayStart = container().read(providers::waitingHostCanStartProvider);
  return *std::find_if(std::begin(cards), std::end(cards),
                       [&](const Card& card) { return card.fits(state, mayStart); });
}

QString WaitingRoomModel::text() const {
  const auto opensAt = container().read(providers::joinValuesProvider(meetingId_)).opensAt;
  const auto now = core::serverNow(*container().read(kit::clockProvider));
  if (card().text == &Texts::meeting_notStartedWaitSub && opensAt && now.isBefore(*opensAt))
    return providers::endText(l10n::texts(),
                              {.reason = data::RoomEnd::Reason::notOpenNow, .time = opensAt});
  return shown(card().text);
}

bool WaitingRoomModel::leaves() const { return card().act == &WaitingRoomModel::leave; }

bool WaitingRoomModel::canLeaveBeside() const { return !leaves() && !state().isAdmitted(); }

bool WaitingRoomModel::asksHostToSignIn() const {
  return state().isNotStarted && !container().read(providers::authNotifierProvider).user();
}

void WaitingRoomModel::start() {
  follow(providers::waitingRoomNotifierProvider, [this](const WaitingRoomState& state) {
    Q_EMIT changed();
    if (state.isAdmitted()) enterOnce();
  });
  follow(providers::waitingHostCanStartProvider, [this](bool) { Q_EMIT changed(); });
  follow(providers::authNotifierProvider, [this](const auto&) { Q_EMIT changed(); });
  const auto engine = container().holder(providers::waitingRoomNotifierProvider);
  kit::spawn(engine->requestJoin(meetingId_), u"[join] asking for entry"_s);
}

// --- Into the meeting ---

void WaitingRoomModel::enterOnce() {
  if (std::exchange(entered_, true)) return;
  kit::logInfo(u"[wr-diag] waiting → ENTER ROOM uuid="_s + meetingId_);
  tellBesideWindow();
  // The listener that brought the news has ended by then.
  kit::postNextTurn([this, open = life()] {
    if (open) enter();
  });
}

// Whoever has turned to another program is seen and heard from now on. Who has started the meeting
// himself knows.
void WaitingRoomModel::tellBesideWindow() {
  const bool isLetIn = card().act == &WaitingRoomModel::enter;
  if (isLetIn && container().read(providers::notificationSettingsProvider).enabled &&
      !container().read(services::chatNotificationServiceProvider)->appHasFocus())
    container()
        .read(services::localNotificationsProvider)
        ->show(services::admissionNotification, {}, title(), text());
}

void WaitingRoomModel::enter() {
  container().holder(providers::roomReentryGuardProvider)->allowRejoin(meetingId_);
  go(u"/room/"_s + kit::encodeSegment(meetingId_));
}

void WaitingRoomModel::startAsHost() {
  if (!starting_) kit::spawn(startMeeting(), u"[join] starting the meeting"_s);
}

kit::Task<> WaitingRoomModel::startMeeting() {
  const auto open = life();
  starting_ = true;
  Q_EMIT changed();
  const auto actions = container().read(providers::meetingActionsProvider);
  QString failure;
  try {
    co_await actions->startMeeting(meetingId_);
  } catch (const std::exception&) {
    failure = kit::currentErrorText();
  }
  if (!open) co_return;
  starting_ = false;
  Q_EMIT changed();
  if (failure.isEmpty())
    container().holder(providers::waitingRoomNotifierProvider)->started();
  else
    showStartFailure(failure);
}

// --- Away from it ---

void WaitingRoomModel::leave() {
  container().set(providers::joinValuesProvider(meetingId_), {});
  if (container().read(providers::authNotifierProvider).user())
    return go(container().read(providers::meetingOriginProvider).value_or(u"/meetings"_s));
  // A guest is known to the service by this meeting alone.
  container().holder(providers::webSocketNotifierProvider)->disconnect();
  go(u"/guest-join"_s);
}

void WaitingRoomModel::signIn() {
  const auto entered = container().read(providers::joinValuesProvider(meetingId_));
  container().set(providers::pendingJoinProvider,
                  providers::PendingJoin{meetingId_, entered.passcode.value_or(QString())});
  go(u"/login"_s);
}

void WaitingRoomModel::go(const QString& location) {
  container().read(providers::appRouterProvider)->go(location);
}

}  // namespace ui
