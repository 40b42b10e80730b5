import QtQuick
import Palvora.Theme

// A soft shadow from a few rings of colour: no shader, no extra texture.
Item {
    id: shadow

    required property real radius
    property real spread: 16
    property color color: Theme.shadow

    anchors.fill: parent
    z: -1

    Repeater {
        model: 8
        Rectangle {
            required property int index
            readonly property real reach: shadow.spread * (index + 1) / 8

            x: -reach
            y: -reach + shadow.spread / 3
            width: shadow.width + 2 * reach
            height: shadow.height + 2 * reach
            radius: shadow.radius + reach
            color: Qt.alpha(shadow.color, shadow.color.a / 8)
        }
    }
}
