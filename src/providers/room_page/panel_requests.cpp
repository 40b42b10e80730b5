#include "providers/room_page/panel_requests.h"

#include "kit/tasks.h"
#include "providers/room_session/attendance.h"
#include "providers/room_view/room_view.h"
#include "services/notifications/notifications.h"

using namespace Qt::StringLiterals;

namespace providers {

void PanelRequests::start() {
  const auto view = context_.values.holder(roomViewProvider);
  followTaps(services::chatNotificationTapProvider, [view] { view->openGroupChat(); });
  followTaps(services::waitingNotificationTapProvider,
             [view] { view->open(RoomPanel::participants); });
  follow(roomViewProvider, [this](const RoomView* before, const RoomView& now) {
    const auto participants = RoomPanel::participants;
    if (now.isInSight(participants) && !(before && before->isInSight(participants)))
      context_.values.read(services::waitingNotificationServiceProvider)
          ->cancel(context_.meetingId);
  });
  follow(attendingProvider, [this](const bool*, bool attends) {
    if (!attends) withdrawAdmission();
  });
}

void PanelRequests::withdrawAdmission() const {
  context_.values.read(services::localNotificationsProvider)
      ->cancel(services::admissionNotification);
}

void PanelRequests::followTaps(const kit::Cell<kit::News<QString>>& taps,
                               std::function<void()> open) {
  follow(taps, [this, open = std::move(open)](const auto*, const kit::News<QString>& tap) {
    if (tap.what == context_.meetingId) open();
  });
}

}  // namespace providers
