import QtQuick
import Palvora.Widgets

// Stands where people will be.
Rectangle {
    id: place

    required property string text

    radius: 16
    color: "#1AFFFFFF"
    border.width: 1
    border.color: "#1FFFFFFF"

    Column {
        anchors.centerIn: parent
        width: parent.width - 24
        spacing: 8

        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "user"
            size: 48
            color: "#8AFFFFFF"
        }
        AppText {
            width: parent.width
            text: place.text
            color: "#B3FFFFFF"
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
