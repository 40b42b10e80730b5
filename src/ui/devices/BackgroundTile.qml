import QtQuick
import Palvora.Theme
import Palvora.Widgets

// One background: its picture with the name over it, or a sign above the name.
Pressable {
    id: tile

    property string iconName
    property url picture
    property bool chosen: false
    property bool compact: false
    property bool busy: false
    // The colour of what the tile lies on.
    property color ground: Theme.surface

    readonly property bool pictured: image.status === Image.Ready

    rapid: true
    Accessible.role: Accessible.RadioButton
    Accessible.checkable: true
    Accessible.checked: chosen

    background: Rectangle {
        radius: tile.radius
        color: Theme.field
    }
    contentItem: Item {
        Image {
            id: image
            anchors.fill: parent
            source: tile.picture
            sourceSize.width: 480
            fillMode: Image.PreserveAspectCrop
            asynchronous: true
        }
        Column {
            anchors.centerIn: parent
            width: parent.width - 2 * Theme.spaceXs
            spacing: tile.compact ? Theme.spaceXxs : 6
            visible: tile.picture == ""

            Icon {
                anchors.horizontalCenter: parent.horizontalCenter
                name: tile.iconName
                size: tile.compact ? 12 : 22
                visible: !tile.busy
            }
            Loader {
                anchors.horizontalCenter: parent.horizontalCenter
                active: tile.busy
                visible: active
                sourceComponent: Spinner { size: 22 }
            }
            TileName {
                color: Theme.text
            }
        }
        Rectangle {
            anchors.bottom: parent.bottom
            width: parent.width
            height: tile.compact ? 22 : 34
            visible: tile.pictured
            gradient: Gradient {
                GradientStop { position: 0; color: "transparent" }
                GradientStop { position: 1; color: Theme.curtain }
            }
            TileName {
                anchors.bottom: parent.bottom
                anchors.bottomMargin: tile.compact ? 2 : 4
                color: Theme.colorInk
            }
        }
        // Makes the picture's corners round.
        Rectangle {
            anchors.fill: parent
            anchors.margins: -4
            radius: tile.radius + 4
            color: "transparent"
            border.width: 4
            border.color: tile.ground
            visible: tile.pictured
        }
        Rectangle {
            anchors.fill: parent
            radius: tile.radius
            color: tile.down ? Theme.pressed : tile.hovered ? Theme.hover : "transparent"
            border.width: tile.chosen ? 2 : 1
            border.color: tile.chosen ? Theme.primary : Theme.border
        }
        Rectangle {
            anchors.top: parent.top
            anchors.right: parent.right
            anchors.margins: tile.compact ? 2 : 5
            width: tile.compact ? 12 : 18
            height: width
            radius: width / 2
            color: Theme.primary
            visible: tile.chosen

            Icon {
                anchors.centerIn: parent
                name: "check-bold"
                size: tile.compact ? 8 : 11
                color: Theme.primaryInk
            }
        }
    }

    component TileName: AppText {
        width: parent.width
        leftPadding: Theme.spaceXs
        rightPadding: Theme.spaceXs
        text: tile.text
        font.pixelSize: tile.compact ? 9 : Theme.tinySize
        horizontalAlignment: Text.AlignHCenter
        elide: Text.ElideRight
        wrapMode: Text.NoWrap
    }
}
