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
        visible: text !== ""
    }
    Row {
        id: right
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceLl
        y: 20
        spacing: Theme.spaceM

        RoomPill {
            icon: "assets/icons/room/recording_indicator.svg"
            text: Texts.room_recordingIndicator
            visible: header.status.recording
        }
        RoomPill {
            icon: "speaker-slash"
            tint: Theme.colorInk
            text: Texts.room_speakerMuted
            visible: header.status.speakerMuted
            Spoken.news: text
        }
        RoomClock {
            height: parent.height
            text: header.elapsed
        }
        RoomPill {
            icon: header.status.networkIcon
            text: header.status.networkText
            Spoken.news: header.status.networkNews
        }
    }
}
