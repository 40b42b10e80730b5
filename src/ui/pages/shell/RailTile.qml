import QtQuick
import Palvora.Pages.Shell
import Palvora.Theme
import Palvora.Widgets

Pressable {
    id: tile

    required property shellPlace place
    required property bool here
    readonly property color ink: here ? Theme.selectedInk : Theme.text

    implicitHeight: Theme.rowHeight
    horizontalPadding: Theme.spaceS
    text: place.text
    Accessible.role: Accessible.PageTab
    Accessible.selected: here

    contentItem: Item {
        Icon {
            id: sign
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            name: tile.here ? tile.place.iconHere : tile.place.icon
            size: 24
            color: tile.ink
        }
        AppText {
            anchors.left: sign.right
            anchors.leftMargin: Theme.spaceM
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            text: tile.text
            color: tile.ink
            font.weight: Font.Medium
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
    }
    background: Rectangle {
        radius: tile.radius
        color: tile.here ? Theme.selected : tile.down ? Theme.pressed : tile.hovered ? Theme.hover : "transparent"
        Behavior on color { ColorAnimation { duration: Theme.quick } }
    }
}
