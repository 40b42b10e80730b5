import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

T.Button {
    id: tile

    required property bool selected
    readonly property color ink: selected ? "#0080EF" : "#1E2938"

    implicitHeight: 40
    Accessible.role: Accessible.PageTab
    Accessible.selected: selected
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    HoverHandler {
        cursorShape: Qt.PointingHandCursor
    }

    contentItem: Item {
        Icon {
            id: sign
            anchors.left: parent.left
            anchors.leftMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            name: tile.selected ? tile.icon.name + "_selected" : tile.icon.name
            size: 24
            color: tile.ink
        }
        AppText {
            anchors.left: sign.right
            anchors.leftMargin: 12
            anchors.right: parent.right
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            text: tile.text
            color: tile.ink
            font.weight: Font.Medium
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
    }
    background: Rectangle {
        radius: Theme.radius
        color: tile.selected ? "#E6F5FF" : tile.hovered ? "#140080EF" : "transparent"
        Behavior on color {
            ColorAnimation { duration: 200 }
        }
        FocusRing {
            control: tile
        }
    }
}
