import QtQuick
import Palvora.Theme
import Palvora.Widgets

Pressable {
    id: control

    implicitWidth: 44
    implicitHeight: 44
    radius: 22
    ringGap: -2
    Accessible.role: Accessible.MenuItem

    contentItem: EmojiText {
        text: control.text
        scale: control.down ? 0.9 : control.hovered ? 1.15 : 1
        Behavior on scale { NumberAnimation { duration: Theme.quick } }
    }
    background: Rectangle {
        radius: control.radius
        color: control.hovered || control.activeFocus ? Theme.hover : "transparent"
    }
}
