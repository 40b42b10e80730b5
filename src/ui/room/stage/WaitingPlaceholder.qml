import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Stands where people will be.
Rectangle {
    id: place

    required property string text

    radius: Theme.radiusDialog
    color: Theme.colorLine
    border.width: 1
    border.color: Theme.colorDisc

    Column {
        anchors.centerIn: parent
        width: parent.width - 24
        spacing: Theme.spaceS

        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "user"
            size: 48
            color: Theme.colorInkFaint
        }
        AppText {
            width: parent.width
            text: place.text
            color: Theme.colorInkSoft
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
