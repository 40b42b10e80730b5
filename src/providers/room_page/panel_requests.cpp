#include "providers/room_page/panel_requests.h"

#include "kit/tasks.h"
#include "providers/room_view/room_view.h"
#include "services/notifications/notifications.h"

using namespace Qt::StringLiterals;

namespace providers {

void PanelRequests::start() {
  const auto view = desk_.values.holder(roomViewProvider);
  followTaps(services::chatNotificationTapProvider, [view] { view->openGroupChat(); });
  followTaps(services::waitingNotificationTapProvider,
             [view] { view->open(RoomPanel::participants); });
  follow(roomViewProvider, [this](const RoomView* before, const RoomView& now) {
    const auto participants = RoomPanel::participants;
    if (now.isInSight(participants) && !(before && before->isInSight(participants)))
      desk_.values.read(services::waitingNotificationServiceProvider)->cancel(desk_.meetingId);
  });
}

void PanelRequests::followTaps(const kit::Cell<kit::Wish<QString>>& taps,
                               std::function<void()> open) {
  follow(taps, [this, open = std::move(open)](const auto*, const kit::Wish<QString>& tap) {
    if (tap.what == desk_.meetingId) open();
  });
}

}  // namespace providers
