import QtQuick
import Palvora.Pages.Room
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The line above the stage of a wide window.
Item {
    id: header

    required property RoomHeaderModel status
    required property string elapsed

    implicitHeight: 52

    RoomPill {
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceLl
        anchors.verticalCenter: right.verticalCenter
        icon: "assets/icons/room/speaking.svg"
        tint: Theme.colorInk
        color: Theme.speakingSign
        text: header.status.speaker
        spoken: text + ", " + Texts.room_speaking
        visible: text !== "" && maximumWidth > 60
        maximumWidth: Math.min(200, header.width - right.width - 2 * Theme.spaceLl - Theme.spaceM)
    }
    Row {
        id: right
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceLl
        y: 20
        spacing: Theme.spaceM

        RoomPill {
            id: recording
            icon: header.status.recordingIcon
            tint: Theme.error
            text: header.status.recordingText
            visible: header.status.recording
        }
        RoomPill {
            icon: "speaker-slash"
            tint: Theme.colorInk
            // Gives way to what stands beside it.
            maximumWidth: Math.min(200, header.width - recording.width - clock.width - network.width - 2 * Theme.spaceLl - 3 * Theme.spaceM)
            text: Texts.room_speakerMuted
            visible: header.status.speakerMuted
            Spoken.news: text
        }
        RoomClock {
            id: clock
            height: parent.height
            text: header.elapsed
        }
        RoomPill {
            id: network
            icon: header.status.networkIcon
            tint: header.status.networkNews ? Theme.colorInk : "transparent"
            color: header.status.networkNews ? Theme.danger : Theme.roomTile
            text: header.status.networkText
            Spoken.news: header.status.networkNews
        }
    }
}
