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
        anchors.centerIn: parent
        spacing: Theme.spaceM

        ChatButton { bar: compactBar.bar }
        PeopleButton { bar: compactBar.bar }
        DeviceButtons { bar: compactBar.bar }
        MoreButton {
            bar: compactBar.bar
            sharing: compactBar.sharing
            compact: true
        }
    }
}
