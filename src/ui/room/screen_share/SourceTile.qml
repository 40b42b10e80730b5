import QtQuick
import Palvora.ScreenShare
import Palvora.Theme
import Palvora.Widgets

// A screen or a window: its picture above its name.
Pressable {
    id: tile

    required property var picture
    required property bool chosen

    padding: Theme.spaceS
    Accessible.role: Accessible.RadioButton
    Accessible.checkable: true
    Accessible.checked: chosen

    contentItem: Item {
        Rectangle {
            anchors.top: parent.top
            anchors.bottom: name.top
            anchors.bottomMargin: Theme.spaceS
            width: parent.width
            radius: Theme.radiusS
            color: Theme.field

            Icon {
                anchors.centerIn: parent
                name: "desktop"
                size: 32
                color: Theme.textSoft
            }
            StillPicture {
                anchors.fill: parent
                image: tile.picture
            }
        }
        AppText {
            id: name
            anchors.bottom: parent.bottom
            width: parent.width
            text: tile.text
            font.pixelSize: Theme.smallSize
            font.weight: tile.chosen ? Font.DemiBold : Font.Normal
            horizontalAlignment: Text.AlignHCenter
            elide: Text.ElideRight
            wrapMode: Text.NoWrap
        }
    }
    background: Rectangle {
        radius: tile.radius
        color: tile.chosen ? Theme.selected : tile.hovered ? Theme.hover : "transparent"
        border.width: tile.chosen ? 2 : 1
        border.color: tile.chosen ? Theme.primary : Theme.border
        Behavior on border.color { ColorAnimation { duration: Theme.normal } }
    }
}
