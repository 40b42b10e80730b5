#include "panel_menus.h"

#include "providers/meetings/meeting_details.h"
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

// A passcode that somebody has typed here was given to him alone.
void PeopleMenu::copyInviteLink() const {
  const auto meeting =
      meetingOf(container().read(providers::meetingDetailsNotifierProvider(meetingId())));
  Invitation invitation;
  if (meeting) invitation = invitationTo(*meeting, {});
  if (invitation.meetingId.isEmpty()) invitation.meetingId = meetingId();
  copyToClipboard(invitation.joinLink(), l10n::texts().commonCopied());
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
