import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts

// What the host allows in the running meeting.
RoomSidePanel {
    required property string meetingId

    title: Texts.room_meetingOption
}
