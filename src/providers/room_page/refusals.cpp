#include "providers/room_page/refusals.h"

#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "kit/uri.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "providers/joining/join_values.h"
#include "providers/joining/room_guards.h"
#include "providers/joining/room_values.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_page/room_message.h"
#include "providers/room_session/end_rules.h"
#include "providers/room_session/room_reconnect_controller.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

constexpr kit::Duration longestWord = std::chrono::seconds(2);

// "the desktop app", from the service's word for the other device.
QString deviceName(const QString& device) {
  const auto texts = l10n::texts();
  if (device == u"web") return texts.room_deviceWeb();
  if (device == u"android") return texts.room_deviceAndroid();
  if (device == u"ios") return texts.room_deviceIos();
  const bool desktop = device == u"windows" || device == u"macos" || device == u"linux";
  return desktop ? texts.room_deviceDesktop() : texts.room_deviceOther();
}

QString takeoverQuestion(const data::RoomEnd& end) {
  const auto texts = l10n::texts();
  const QString device = deviceName(end.device);
  if (!end.time) return texts.room_alreadyJoinedBodyNoTime(device);
  return texts.room_alreadyJoinedBody(device, l10n::dateText(*end.time, u"jm"_s));
}

}  // namespace

void Refusals::roomChanged(const RoomState& next) {
  const auto* const end = next.end();
  if (!end) return;
  const auto reconnecting = context_.values.holder(roomReconnectControllerProvider);
  if (flow_.comesBackAfter(*end)) {
    // A last attempt may fail when it has given up already.
    if (reconnecting->state().phase == RoomReconnectPhase::idle)
      reconnecting->start(context_.meetingId);
    return;
  }
  // That device may be this one, whose lost session the service still holds: the attempts know.
  if (end->reason == data::RoomEnd::Reason::displaced) return;
  reconnecting->stop();
  act(*end);
}

void Refusals::act(const data::RoomEnd& end) {
  const auto texts = l10n::texts();
  const auto ask = [&](auto question, const QString& name) {
    if (!std::exchange(asking_, true)) kit::spawn(question(), name);
  };
  switch (ruleOf(end).onPage) {
    case OnPage::stay:
      return;
    case OnPage::leave:
      return kit::spawn(leave(end), u"[room] leaving after its end"_s);
    case OnPage::wait:
      return waitForHost();
    case OnPage::signIn:
      return askForAccount(endText(texts, end));
    case OnPage::askPasscode:
      return ask([&] { return askPasscode(); }, u"[room] joining with a passcode"_s);
    case OnPage::askTakeover:
      return ask([&] { return askTakeover(takeoverQuestion(end)); }, u"[room] joining from here"_s);
  }
}

// --- Leading elsewhere ---

kit::Task<> Refusals::leave(data::RoomEnd end) {
  const auto open = context_.life();
  if (end.reason == data::RoomEnd::Reason::ended) co_await hearWhy();
  if (!open) co_return;
  // In the small window nobody would see the message.
  co_await context_.screen.leaveMiniWindow();
  if (!open) co_return;
  const auto why = context_.values.read(meetingEndReasonProvider);
  // On the way into the next meeting, "ended" would seem to speak of that one.
  if (!context_.wantedAt || end.reason != data::RoomEnd::Reason::ended)
    context_.screen.queueToast(farewellText(l10n::texts(), end, why));
  context_.exit();
}

// That comes on another way than the end itself, and often a little later.
kit::Task<> Refusals::hearWhy() {
  if (!context_.values.read(webSocketNotifierProvider).isConnected()) co_return;
  const auto clock = context_.values.read(kit::clockProvider);
  const kit::Completer<> told;
  const auto listening = context_.values.subscribe(
      meetingEndReasonProvider,
      [told](const auto*, const auto& why) {
        if (why && !told.done()) told.complete();
      },
      kit::Fire::atOnceToo);
  const auto wait = [](kit::Completer<> told) -> kit::Task<> { co_await told; };
  try {
    co_await kit::withTimeout(*clock, longestWord, wait(told));
  } catch (const kit::TimedOut&) {
    kit::logInfo(u"[room] nobody says why the meeting has ended"_s);
  }
}

void Refusals::waitForHost() {
  handedOver_ = true;
  auto entered = context_.entered();
  entered.turnedBack = flow_.connectedAt() ? 0 : entered.turnedBack + 1;
  context_.values.set(joinValuesProvider(context_.meetingId), entered);
  context_.values.holder(roomReentryGuardProvider)->allowRejoin(context_.meetingId);
  context_.go(u"/room/"_s + kit::encodeSegment(context_.meetingId) + u"/waiting"_s);
}

void Refusals::askForAccount(const QString& why) {
  context_.screen.queueToast(why);
  context_.markLeft();
  context_.values.set(
      pendingJoinProvider,
      PendingJoin{context_.meetingId, context_.entered().passcode.value_or(QString())});
  context_.go(u"/login"_s);
}

// --- Asking ---

kit::Task<> Refusals::askTakeover(QString question) {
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

kit::Task<> Refusals::askPasscode() {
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
