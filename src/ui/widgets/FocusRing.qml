import QtQuick
import Palvora.Theme

// The line around the control that the keyboard is on.
Rectangle {
    required property Item control
    property ThemeColors colors: Theme

    anchors.fill: parent
    anchors.margins: -3
    radius: parent.radius + 3
    color: "transparent"
    border.width: 2
    border.color: colors.primary
    visible: control.visualFocus
}
