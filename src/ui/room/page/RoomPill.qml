import QtQuick
import Palvora.RoomKit
import Palvora.Theme
import Palvora.Widgets

// A small sign with a word in the lines above the stage.
Rectangle {
    id: pill

    required property string icon
    required property string text
    property color tint: "transparent"
    property real maximumWidth: 200
    // For those who do not see the sign.
    property string spoken: text

    implicitWidth: Math.max(0, Math.min(maximumWidth, Math.ceil(label.implicitWidth) + sign.width + 26))
    implicitHeight: 28
    radius: Theme.radius
    color: Theme.roomTile
    Accessible.role: Accessible.StaticText
    Accessible.name: spoken

    RoomIcon {
        id: sign
        anchors.left: parent.left
        anchors.leftMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        icon: pill.icon
        size: 14
        color: pill.tint
    }
    AppText {
        id: label
        anchors.left: sign.right
        anchors.leftMargin: Theme.spaceSign
        anchors.right: parent.right
        anchors.rightMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        text: pill.text
        color: Theme.colorInk
        font.pixelSize: Theme.captionSize
        wrapMode: Text.NoWrap
        elide: Text.ElideRight
    }
}
