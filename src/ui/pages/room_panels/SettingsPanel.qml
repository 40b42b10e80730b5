import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts

// The settings of the running meeting: its menu, or one of its sections.
RoomSidePanel {
    required property string meetingId
    // "video", "audio" or "screenShare" opens there.
    property string section

    title: Texts.settingsTitle
}
