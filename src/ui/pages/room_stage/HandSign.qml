import QtQuick
import Palvora.RoomKit

// Somebody has raised his hand.
Rectangle {
    implicitWidth: 24
    implicitHeight: 24
    radius: 12
    color: "#66000000"

    RoomIcon {
        anchors.centerIn: parent
        icon: "assets/icons/room/hand_raise.svg"
        size: 15
        color: "#FDB139"
    }
}
