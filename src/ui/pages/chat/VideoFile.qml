import QtQuick
import Palvora.Pages.Chat
import Palvora.Theme
import Palvora.Widgets

// A film that plays over the whole window.
Pressable {
    id: tile

    required property var attachment
    required property string meetingId

    text: file.fileName
    radius: 10
    implicitHeight: 150
    onClicked: file.play()

    AttachmentModel {
        id: file
        meetingId: tile.meetingId
        attachment: tile.attachment
        onPlayable: url => {
            player.active = true;
            player.item.play(url);
        }
    }
    // Brings the media library with it, so it comes when it is needed.
    Loader {
        id: player
        active: false
        source: "VideoDialog.qml"
    }
    contentItem: Item {
        Rectangle {
            anchors.centerIn: parent
            width: 46
            height: 46
            radius: 23
            color: Theme.pictureDim

            Icon {
                anchors.centerIn: parent
                name: "play-fill"
                size: 22
                color: Theme.colorInk
            }
        }
        AppText {
            x: 10
            y: 8
            width: parent.width - 20
            text: file.fileName
            color: Theme.colorInkSoft
            font.pixelSize: Theme.tinySize
            wrapMode: Text.NoWrap
            elide: Text.ElideMiddle
        }
        Rectangle {
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            anchors.margins: Theme.spaceS
            visible: file.durationMs > 0
            width: duration.width + 12
            height: 18
            radius: 9
            color: Theme.pictureText

            AppText {
                id: duration
                anchors.centerIn: parent
                text: Durations.text(file.durationMs)
                color: Theme.colorInk
                font.pixelSize: Theme.tinySize
            }
        }
    }
    background: Rectangle {
        radius: tile.radius
        color: Theme.room
    }
}
