#include "providers/room_page/room_context.h"

#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/devices/device_button.h"
#include "providers/joining/room_guards.h"
#include "providers/meetings/meeting_details.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/rights.h"
#include "providers/room_session/meeting_channel.h"
#include "providers/room_session/room_notifier.h"

using namespace Qt::StringLiterals;

namespace providers {

RoomState RoomContext::room() const { return values.read(roomNotifierProvider); }

std::optional<data::MeetingModel> RoomContext::meeting() const {
  return meetingOf(values.read(meetingDetailsNotifierProvider(meetingId)));
}

JoinValues RoomContext::entered() const { return values.read(joinValuesProvider(meetingId)); }

bool RoomContext::isSignedIn() const { return values.read(authNotifierProvider).isAuthenticated(); }

bool RoomContext::isHost() const { return room().isHost(); }

bool RoomContext::isMeetingStarted() const {
  const auto details = meeting();
  return details && details->status == data::MeetingStatus::started;
}

std::function<bool()> RoomContext::untilOn(media::TrackSource source) const {
  const auto isOn = [this, source] { return values.read(deviceButtonProvider(source)).on; };
  // What asks for it may be heard of before it is off.
  return [isOn, wasOff = !isOn()]() mutable {
    wasOff |= !isOn();
    return !(wasOff && isOn());
  };
}

std::optional<QString> RoomContext::chatToken() const { return room().chatToken(); }

kit::Task<> RoomContext::openChannel() const { return openMeetingChannel(values, meetingId); }

QString RoomContext::knownTitle() const {
  const QString told = entered().title;
  if (!told.isEmpty()) return told;
  const auto details = meeting();
  return details ? details->title.trimmed() : QString();
}

QString RoomContext::title() const {
  const QString known = knownTitle();
  return known.isEmpty() ? l10n::texts().room_untitledMeeting() : known;
}

void RoomContext::perform(kit::Task<> work, const QString& failed) {
  static constexpr auto run = [](RoomContext& context, Life open, kit::Task<> work,
                                 QString problem) -> kit::Task<> {
    try {
      co_await std::move(work);
      co_return;
    } catch (const NotAllowed& refusal) {
      problem = refusal.text();
    } catch (const std::exception&) {
      kit::logWarning(u"[room] an action failed: "_s + kit::currentErrorText());
    }
    if (open) context.screen.showToast(problem);
  };
  run(*this, life(), std::move(work), failed).detach();
}

void RoomContext::go(const QString& location) const {
  values.read(appRouterProvider)->go(location);
}

void RoomContext::markLeft() const { values.holder(roomReentryGuardProvider)->markLeft(meetingId); }

void RoomContext::exit() const {
  markLeft();
  if (wantedAt) return go(*wantedAt);
  go(isSignedIn() ? values.read(meetingOriginProvider).value_or(u"/home"_s) : u"/guest-join"_s);
}

}  // namespace providers
