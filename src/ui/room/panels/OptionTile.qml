import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Something that is allowed or not. While it is being changed a spinner stands in place of the tick.
Pressable {
    id: tile

    required property int index
    required property var model

    width: parent ? parent.width : implicitWidth
    implicitHeight: row.implicitHeight + 2 * verticalPadding
    horizontalPadding: Theme.spaceM
    verticalPadding: Theme.spaceS
    ringGap: -2
    text: model.text
    Unasked.matter: model.value
    Unasked.once: true
    Accessible.role: Accessible.CheckBox
    Accessible.description: model.description
    Accessible.checkable: true
    Accessible.checked: model.value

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
            color: tile.model.value ? Theme.primary : "transparent"
            border.width: tile.model.value ? 0 : 1.5
            border.color: Theme.textSoft
            visible: !tile.model.busy

            Icon {
                anchors.centerIn: parent
                name: "check-bold"
                size: 12
                color: Theme.primaryInk
                visible: tile.model.value
            }
        }
        Loader {
            anchors.fill: box
            active: tile.model.busy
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
                text: tile.model.text
                font.weight: Font.Medium
            }
            AppText {
                width: parent.width
                text: tile.model.description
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
