#include "providers/room_page/refusals.h"

#include "kit/tasks.h"
#include "kit/uri.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "providers/joining/room_guards.h"
#include "providers/joining/room_values.h"
#include "providers/room_page/room_message.h"
#include "providers/room_session/end_rules.h"
#include "providers/room_session/room_reconnect_controller.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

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
  if (ruleOf(*end).onPage == OnPage::stay) return;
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
      return kit::spawn(
          leave(farewellText(texts, end, context_.values.read(meetingEndReasonProvider))),
          u"[room] leaving after its end"_s);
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

// In the small window nobody would see the message.
kit::Task<> Refusals::leave(QString farewell) {
  const auto open = context_.life();
  co_await context_.screen.leaveMiniWindow();
  if (!open) co_return;
  context_.screen.queueToast(farewell);
  context_.exit();
}

void Refusals::waitForHost() {
  handedOver_ = true;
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
