#include "ui/meeting_entry/open_pre_meeting.h"

#include "core/utils/repeat_tap_guard.h"
#include "kit/state/basics.h"
#include "providers/app/app_router.h"
#include "providers/joining/pre_meeting_preferences.h"
#include "providers/joining/room_guards.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

const kit::Provider<std::shared_ptr<core::RepeatTapGuard>> openGuardProvider{
    "preMeetingOpenGuard", [](kit::Ref ref) {
      return std::make_shared<core::RepeatTapGuard>(ref.read(kit::clockProvider));
    }};

void show(const kit::state::Reader& container, const QString& meetingId, const QString& page) {
  container.holder(providers::roomReentryGuardProvider)->allowRejoin(meetingId);
  container.read(providers::appRouterProvider)
      ->push(u"/room/"_s + kit::encodeSegment(meetingId) + page)
      .detach();
}

}  // namespace

void showPreMeeting(const kit::state::Reader& container, const QString& meetingId, bool starting) {
  show(container, meetingId, starting ? u"/preview?starting=1"_s : u"/preview"_s);
}

// Without a preview nobody has asked to be seen and heard there.
void showWaitingRoom(const kit::state::Reader& container, const QString& meetingId) {
  auto preferences = container.read(providers::preMeetingPreferencesProvider);
  preferences.decide(false, false);
  container.set(providers::preMeetingPreferencesProvider, preferences);
  show(container, meetingId, u"/waiting"_s);
}

void openPreMeeting(const kit::state::Reader& container, const QString& meetingId, bool starting) {
  if (container.read(openGuardProvider)->allow(meetingId))
    showPreMeeting(container, meetingId, starting);
}

}  // namespace ui
