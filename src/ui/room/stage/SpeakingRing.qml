import QtQuick
import Palvora.Pages.RoomStage
import Palvora.Theme

// The glow around somebody who speaks.
Item {
    id: ring

    required property bool speaking

    opacity: fade.value
    visible: opacity > 0

    PictureFade {
        id: fade
        shown: ring.speaking
        duration: 180
    }

    Rectangle {
        anchors.fill: parent
        radius: Theme.radiusCard
        color: "transparent"
        border.width: 3
        border.color: Theme.speaking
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
            border.color: Qt.alpha(Theme.speaking, 0.4 - 0.1 * index)
        }
    }
}
