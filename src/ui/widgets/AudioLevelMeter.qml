import QtQuick
import Palvora.Theme

// Bars that follow the microphone.
Row {
    id: meter

    required property var levels
    property int barCount: 7
    property color color: Theme.primary
    property real barHeight: 28

    width: 90
    height: barHeight
    spacing: Theme.spaceXs
    Accessible.ignored: true

    Repeater {
        model: meter.barCount
        Rectangle {
            required property int index

            anchors.bottom: parent.bottom
            width: (meter.width - (meter.barCount - 1) * meter.spacing) / meter.barCount
            height: 3 + (meter.levels[index] ?? 0) * (meter.barHeight - 3)
            radius: 2
            color: meter.color
            Behavior on height { NumberAnimation { duration: 90; easing.type: Easing.OutQuad } }
        }
    }
}
