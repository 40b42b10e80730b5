import QtQuick
import Palvora.Widgets

// Marks the chosen entry of a device menu.
Rectangle {
    implicitWidth: 16
    implicitHeight: 16
    radius: 4
    color: "#4CAF50"

    Icon {
        anchors.centerIn: parent
        name: "check-bold"
        size: 12
        color: "#FFFFFF"
    }
}
