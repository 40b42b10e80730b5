import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Something that happened in the meeting.
Item {
    id: line

    required property string text
    required property string time

    implicitHeight: pill.height + 12

    Rectangle {
        id: pill
        anchors.centerIn: parent
        width: Math.min(parent.width, label.implicitWidth + 24)
        height: label.height + 8
        radius: 12
        color: Theme.surface

        AppText {
            id: label
            anchors.centerIn: parent
            width: Math.min(Math.ceil(implicitWidth), line.width - 24)
            text: line.text + (line.time !== "" ? "  " + line.time : "")
            soft: true
            font.pixelSize: Theme.captionSize
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
