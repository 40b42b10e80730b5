import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Something that is allowed or not. While it is being changed a spinner stands in place of the tick.
Pressable {
    id: tile

    required property var modelData

    width: parent ? parent.width : implicitWidth
    implicitHeight: row.implicitHeight + 2 * verticalPadding
    horizontalPadding: Theme.spaceM
    verticalPadding: Theme.spaceS
    ringGap: -2
    text: modelData.text
    Accessible.role: Accessible.CheckBox
    Accessible.description: modelData.description
    Accessible.checkable: true
    Accessible.checked: modelData.value

    contentItem: Item {
        id: row
        implicitHeight: texts.implicitHeight

        Rectangle {
            id: box
            anchors.left: parent.left
            y: 2
            width: 16
            height: 16
            radius: 3
            color: tile.modelData.value ? Theme.primary : "transparent"
            border.width: tile.modelData.value ? 0 : 1.5
            border.color: Theme.textSoft
            visible: !tile.modelData.busy

            Icon {
                anchors.centerIn: parent
                name: "check-bold"
                size: 12
                color: Theme.primaryInk
                visible: tile.modelData.value
            }
        }
        Loader {
            anchors.fill: box
            active: tile.modelData.busy
            sourceComponent: Spinner { size: 16 }
        }
        Column {
            id: texts
            anchors.left: box.right
            anchors.leftMargin: Theme.spaceM
            anchors.right: parent.right
            spacing: Theme.spaceXxs

            AppText {
                width: parent.width
                text: tile.modelData.text
                font.weight: Font.Medium
            }
            AppText {
                width: parent.width
                text: tile.modelData.description
                soft: true
                font.pixelSize: Theme.captionSize
            }
        }
    }
    background: Rectangle {
        radius: tile.radius
        color: tile.down ? Theme.pressed : tile.hovered ? Theme.hover : "transparent"
    }
}
