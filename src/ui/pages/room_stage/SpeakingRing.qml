import QtQuick
import Palvora.Widgets

// The glow around somebody who speaks.
Item {
    id: ring

    required property bool speaking

    opacity: speaking ? 1 : 0
    visible: opacity > 0
    Behavior on opacity { NumberAnimation { duration: 180 } }

    Rectangle {
        anchors.fill: parent
        radius: 12
        color: "transparent"
        border.width: 3
        border.color: "#0080FF"
    }
    Repeater {
        model: 4
        Rectangle {
            required property int index
            anchors.fill: parent
            anchors.margins: -1 - index
            radius: 13 + index
            color: "transparent"
            border.width: 1
            border.color: Qt.rgba(0, 0.5, 0.94, 0.4 - 0.1 * index)
        }
    }
}
