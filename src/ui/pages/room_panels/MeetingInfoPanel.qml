import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts

// What somebody needs to join this meeting.
RoomSidePanel {
    required property string meetingId

    title: Texts.room_meetingInfo
}
