import QtQuick
import Palvora.Theme

// The ground of a card that can be pressed.
Rectangle {
    id: ground

    required property Pressable control
    property bool chosen: false

    radius: control.radius
    color: chosen ? Theme.selected : Theme.surface
    border.width: 1
    border.color: chosen ? Theme.primary : control.hovered ? Theme.borderStrong : Theme.border

    Rectangle {
        anchors.fill: parent
        radius: ground.radius
        color: ground.control.down ? Theme.pressed : ground.control.hovered ? Theme.hover : "transparent"
    }
}
