#include "panel_menus.h"

#include "providers/room_view/room_view.h"
#include "ui/meeting_share/invitation.h"
#include "ui/meeting_share/share_dialog.h"
#include "ui/widgets/clipboard.h"

using namespace Qt::StringLiterals;

namespace ui {

MenuList PeopleMenu::makeList() {
  const auto texts = l10n::texts();
  MenuList list;
  list.add(texts.room_invite(), [this] { showShareMeetingDialog(meetingId()); },
           {.icon = u"assets/icons/room/share_meeting.svg"_s});
  list.add(texts.room_copyInviteLink(), [this] { copyInviteLink(); }, {.icon = u"link"_s});
  return list;
}

void PeopleMenu::copyInviteLink() const {
  copyToClipboard(invitationToOpenMeeting(container(), meetingId()).joinLink(),
                  l10n::texts().commonCopied());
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
