import QtQuick
import Palvora.RoomKit
import Palvora.Theme

// Somebody has raised his hand.
Rectangle {
    implicitWidth: 24
    implicitHeight: 24
    radius: 12
    color: Theme.pictureText

    RoomIcon {
        anchors.centerIn: parent
        icon: "assets/icons/room/hand_raise.svg"
        size: 15
        color: Theme.attention
    }
}
