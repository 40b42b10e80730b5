import QtQuick
import Palvora.RoomKit
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The name at the lower edge of a tile, with what its owner does.
Row {
    id: label

    required property string name
    required property bool muted
    required property bool speaking
    required property bool handRaised
    required property real maximumWidth

    readonly property real signs: (hand.visible ? 19 : 0) + (mute.visible ? 23 : 0) + 12
    readonly property bool hasRoomForWord: maximumWidth >= 190

    spacing: Theme.spaceSign
    Accessible.ignored: true

    Rectangle {
        width: face.width + 12
        height: 28
        radius: Theme.radius
        color: Theme.pictureText

        Row {
            id: face
            anchors.centerIn: parent

            RoomIcon {
                id: hand
                anchors.verticalCenter: parent.verticalCenter
                width: 19
                visible: label.handRaised
                icon: "assets/icons/room/hand_raise.svg"
                size: 15
                color: Theme.attention
            }
            Item {
                id: mute
                width: 23
                height: 17
                anchors.verticalCenter: parent.verticalCenter
                visible: label.muted
                RoomMediaIcon {
                    anchors.left: parent.left
                    icon: "assets/icons/room/mute.svg"
                    size: 17
                    color: Theme.errorText
                }
            }
            AppText {
                anchors.verticalCenter: parent.verticalCenter
                width: Math.min(Math.ceil(implicitWidth), Math.max(0, label.maximumWidth - label.signs - (pill.visible ? pill.width + 6 : 0)))
                text: label.name
                color: Theme.colorInk
                font.pixelSize: Theme.captionSize
                wrapMode: Text.NoWrap
                elide: Text.ElideRight
            }
        }
    }
    Loader {
        id: pill
        active: label.speaking
        visible: active
        sourceComponent: Rectangle {
            implicitWidth: word.visible ? word.x + word.implicitWidth + 8 : 28
            implicitHeight: 28
            radius: Theme.radius
            color: Theme.speakingSign

            RoomIcon {
                x: 8
                anchors.verticalCenter: parent.verticalCenter
                icon: "assets/icons/room/speaking.svg"
                size: 12
                color: Theme.colorInk
            }
            AppText {
                id: word
                x: 26
                anchors.verticalCenter: parent.verticalCenter
                visible: label.hasRoomForWord
                text: Texts.room_speaking
                color: Theme.colorInk
                font.pixelSize: Theme.tinySize
                wrapMode: Text.NoWrap
            }
        }
    }
}
