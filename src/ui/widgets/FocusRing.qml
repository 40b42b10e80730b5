import QtQuick
import Palvora.Theme

// The line around the control that the keyboard is on.
Rectangle {
    required property Item control

    anchors.fill: parent
    anchors.margins: -3
    radius: parent.radius + 3
    color: "transparent"
    border.width: 2
    border.color: Theme.primary
    visible: control.visualFocus
}
