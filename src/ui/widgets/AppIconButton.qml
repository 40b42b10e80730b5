import QtQuick
import Palvora.Theme

// A button that shows a picture only. Its text is its tooltip and its accessible name.
Pressable {
    id: control

    required property string iconName
    property real iconSize: 20
    property color tint: Theme.textSoft
    property color fill: "transparent"

    implicitWidth: iconSize + leftPadding + rightPadding
    implicitHeight: iconSize + topPadding + bottomPadding
    padding: Theme.spaceS
    opacity: enabled ? 1 : 0.4

    contentItem: Item {
        Icon {
            anchors.centerIn: parent
            name: control.iconName
            size: control.iconSize
            color: control.tint
        }
    }
    background: Rectangle {
        radius: control.radius
        color: control.fill

        Rectangle {
            anchors.fill: parent
            radius: parent.radius
            color: Theme.text
            opacity: control.down || control.checked ? 0.12 : control.hovered ? 0.06 : 0
            Behavior on opacity { NumberAnimation { duration: Theme.quick } }
        }
    }
    ButtonTip { control: control }
}
