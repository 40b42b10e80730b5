#include "panel_menus.h"

#include <QClipboard>
#include <QGuiApplication>

#include "core/utils/deep_link_utils.h"
#include "providers/joining/room_values.h"
#include "providers/meetings/meeting_details.h"
#include "providers/room_view/room_view.h"
#include "ui/meeting_share/invitation.h"
#include "ui/meeting_share/share_dialog.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

MenuList PeopleMenu::makeList() {
  const auto texts = l10n::texts();
  MenuList list;
  list.add(texts.room_invite(), [this] { showShareMeetingDialog(container(), meetingId()); },
           {.icon = u"assets/icons/room/share_meeting.svg"_s});
  list.add(texts.room_copyInviteLink(), [this] { copyInviteLink(); }, {.icon = u"link"_s});
  return list;
}

void PeopleMenu::copyInviteLink() const {
  const auto meeting =
      meetingOf(container().read(providers::meetingDetailsNotifierProvider(meetingId())));
  const auto passcode = container().read(providers::guestMeetingPasswordProvider);
  QGuiApplication::clipboard()->setText(
      meeting ? invitationTo(*meeting, {}).joinLink()
              : core::DeepLinkUtils::buildWebJoinLink(meetingId(), passcode.value_or(QString())));
  showAppToast(l10n::texts().commonCopied());
}

MenuList ChatMenu::makeList() {
  const auto view = container().holder(providers::roomViewProvider);
  MenuList list;
  list.add(l10n::texts().room_chatSettings(),
           [view] { view->open(providers::RoomPanel::settings); },
           {.icon = u"assets/icons/room/device_settings.svg"_s});
  return list;
}

}  // namespace ui
