import QtQuick
import Palvora.Theme

// Laid over the ground of a button while the pointer is on it.
Rectangle {
    required property Pressable control

    anchors.fill: parent
    radius: control.radius
    color: Theme.shade
    opacity: control.down ? 0.2 : control.hovered ? 0.1 : 0
    Behavior on opacity { NumberAnimation { duration: Theme.quick } }
}
