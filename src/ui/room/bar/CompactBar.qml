import QtQuick
import Palvora.Pages.RoomBar
import Palvora.ScreenShare
import Palvora.Theme

// The few controls that a narrow window has room for. Leaving is in its header.
Rectangle {
    id: compactBar

    required property RoomBarModel bar
    required property ScreenShareModel sharing

    color: Theme.roomBar

    Row {
        id: row

        readonly property real buttons: chat.width + people.width + devices.buttons + more.width

        anchors.centerIn: parent
        // Closer together where the window is too narrow for all of them.
        spacing: Math.max(0, Math.min(Theme.spaceM, (compactBar.width - buttons) / 5))

        ChatButton {
            id: chat
            bar: compactBar.bar
        }
        PeopleButton {
            id: people
            bar: compactBar.bar
        }
        DeviceButtons {
            id: devices
            spacing: Math.min(10, row.spacing)
            bar: compactBar.bar
        }
        MoreButton {
            id: more
            bar: compactBar.bar
            sharing: compactBar.sharing
            compact: true
        }
    }
}
