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
  follow(roomUiIntentProvider, [this](const auto*, const std::optional<RoomUiIntent>& intent) {
    if (!intent) return;
    desk_.values.set(roomUiIntentProvider, std::nullopt);
    act(*intent);
  });
  follow(roomViewProvider, [this](const RoomView* before, const RoomView& now) {
    const auto participants = RoomPanel::participants;
    if (now.isOpen(participants) && !(before && before->isOpen(participants)))
      desk_.values.read(services::waitingNotificationServiceProvider)->cancel(desk_.meetingId);
  });
}

void PanelRequests::followTaps(const kit::Cell<QString>& taps, std::function<void()> open) {
  follow(taps, [this, taps, open = std::move(open)](const QString*, const QString& meetingId) {
    if (meetingId != desk_.meetingId) return;
    desk_.values.set(taps, QString());
    // Away from the program the meeting may have become the small window, which has no panels.
    kit::spawn(desk_.screen.leaveMiniWindow(), u"[room] opening a panel"_s);
    open();
  });
}

void PanelRequests::act(const RoomUiIntent& intent) {
  const auto view = desk_.values.holder(roomViewProvider);
  if (const auto* const chat = std::get_if<OpenDirectChatIntent>(&intent))
    return view->openDirectChat(chat->participantId);
  if (std::holds_alternative<ChangeProfilePictureIntent>(intent))
    return desk_.screen.changeProfilePicture();
  if (std::holds_alternative<OpenAudioSettingsIntent>(intent))
    return view->openSettings(SettingsSection::audio);
  if (std::holds_alternative<OpenScreenShareSettingsIntent>(intent))
    return view->openSettings(SettingsSection::screenShare);
  view->openSettings(SettingsSection::video);
}

}  // namespace providers
