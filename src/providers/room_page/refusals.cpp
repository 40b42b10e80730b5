#include "providers/room_page/refusals.h"

#include "core/utils/server_time.h"
#include "kit/tasks.h"
#include "kit/uri.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "providers/joining/room_guards.h"
#include "providers/joining/room_values.h"
#include "providers/room_page/room_message.h"
#include "providers/room_session/room_reconnect_controller.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

enum class Match { part, start, whole };

bool fits(const QString& error, QStringView code, Match how) {
  if (how == Match::part) return error.contains(code);
  return how == Match::start ? error.startsWith(code) : error == code;
}

// "the desktop app", from the service's word for the other device.
QString deviceName(const QString& device) {
  const auto texts = l10n::texts();
  if (device == u"web") return texts.room_deviceWeb();
  if (device == u"android") return texts.room_deviceAndroid();
  if (device == u"ios") return texts.room_deviceIos();
  const bool desktop = device == u"windows" || device == u"macos" || device == u"linux";
  return desktop ? texts.room_deviceDesktop() : texts.room_deviceOther();
}

// From "already_joined|device|since", of which parts may be missing.
QString takeoverQuestion(const QString& error) {
  const auto texts = l10n::texts();
  const QString device = deviceName(error.section(u'|', 1, 1));
  const auto since = core::parseServerTime(error.section(u'|', 2, 2));
  if (!since) return texts.room_alreadyJoinedBodyNoTime(device);
  return texts.room_alreadyJoinedBody(device, l10n::dateText(*since, u"jm"_s));
}

}  // namespace

void Refusals::roomChanged(const RoomState* previous, const RoomState& next) {
  if (!next.isError() || act(next.errorMessage())) return;
  // A join that never worked is the user's to try again.
  if (previous && previous->isLive() && flow_.comesBackAfter(next))
    context_.values.holder(roomReconnectControllerProvider)->start(context_.meetingId);
}

bool Refusals::act(const QString& error) {
  struct Refusal {
    QStringView code;
    Match how;
    void (Refusals::*react)(const QString&);
  };
  static constexpr Refusal refusals[] = {
      {u"waiting_room_required", Match::part, &Refusals::handOverToWaitingRoom},
      {u"passcode_required", Match::part, &Refusals::offerPasscode},
      {u"passcode_locked_out", Match::part, &Refusals::tooManyPasscodes},
      {u"authentication_required", Match::part, &Refusals::askForAccount},
      {u"already_joined", Match::start, &Refusals::offerTakeover},
      {u"not_in_schedule", Match::part, &Refusals::roomIsClosed},
      {u"meeting_link_expired", Match::part, &Refusals::linkExpired},
      {u"meeting_not_started", Match::part, &Refusals::notStarted},
      {u"meeting_ended_by_host", Match::whole, &Refusals::endedByHost},
      {u"removed_from_meeting_by_host", Match::whole, &Refusals::removedByHost},
  };
  for (const auto& refusal : refusals) {
    if (!fits(error, refusal.code, refusal.how)) continue;
    stopReconnecting();
    (this->*refusal.react)(error);
    return true;
  }
  return false;
}

void Refusals::stopReconnecting() {
  context_.values.holder(roomReconnectControllerProvider)->stop();
}

// --- Leading elsewhere ---

void Refusals::exitWith(const QString& text) {
  context_.screen.queueToast(text);
  context_.exit();
}

// In the mini window nobody would see the message.
kit::Task<> Refusals::exitFromMiniWindow(QString text) {
  const auto open = context_.life();
  co_await context_.screen.leaveMiniWindow();
  if (open) exitWith(text);
}

void Refusals::handOverToWaitingRoom(const QString&) {
  handedOver_ = true;
  context_.values.holder(roomReentryGuardProvider)->allowRejoin(context_.meetingId);
  context_.go(u"/room/"_s + kit::encodeSegment(context_.meetingId) + u"/waiting"_s);
}

void Refusals::askForAccount(const QString&) {
  context_.screen.queueToast(l10n::texts().waiting_signInRequiredSubtitle());
  context_.markLeft();
  context_.values.set(
      pendingJoinProvider,
      PendingJoin{context_.meetingId, context_.entered().passcode.value_or(QString())});
  context_.go(u"/login"_s);
}

void Refusals::tooManyPasscodes(const QString&) {
  exitWith(l10n::texts().meeting_passwordLockedOut());
}

void Refusals::roomIsClosed(const QString& error) {
  const auto texts = l10n::texts();
  const auto opens =
      error.contains(u'|') ? core::parseServerTime(error.section(u'|', -1)) : std::nullopt;
  if (!opens) return exitWith(texts.room_roomNotOpenYet());
  exitWith(texts.room_roomOpensAt(l10n::dateText(*opens, u"EEE, MMM d • h:mm a"_s)));
}

void Refusals::linkExpired(const QString&) { exitWith(l10n::texts().room_linkExpired()); }

void Refusals::notStarted(const QString&) { exitWith(l10n::texts().meeting_notStartedYet()); }

void Refusals::endedByHost(const QString&) {
  const auto reason = context_.values.read(meetingEndReasonProvider);
  kit::spawn(exitFromMiniWindow(meetingEndedMessage(l10n::texts(), reason)),
             u"[room] leaving an ended meeting"_s);
}

void Refusals::removedByHost(const QString&) {
  kit::spawn(exitFromMiniWindow(l10n::texts().room_removedByHostSnack()),
             u"[room] leaving after a removal"_s);
}

// --- Asking ---

void Refusals::offerTakeover(const QString& error) {
  if (!std::exchange(asking_, true))
    kit::spawn(promptTakeover(takeoverQuestion(error)), u"[room] joining from here"_s);
}

kit::Task<> Refusals::promptTakeover(QString question) {
  const auto open = context_.life();
  const auto here = co_await context_.screen.confirmTakeover(question);
  if (!open) co_return;
  asking_ = false;
  if (!here) co_return;
  if (*here)
    co_await flow_.retryWithTakeover();
  else
    context_.exit();
}

void Refusals::offerPasscode(const QString&) {
  if (!std::exchange(asking_, true))
    kit::spawn(promptForPasscode(), u"[room] joining with a passcode"_s);
}

kit::Task<> Refusals::promptForPasscode() {
  const auto open = context_.life();
  const auto passcode = co_await context_.screen.askPasscode();
  if (!open) co_return;
  asking_ = false;
  if (!passcode) co_return;
  if (!passcode->isEmpty())
    co_await flow_.retryWithPasscode(*passcode);
  else
    context_.exit();
}

}  // namespace providers
