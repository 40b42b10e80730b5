import QtQuick
import Palvora.Pages.SharedMedia
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The video that the meeting watches together. What plays it is loaded when it is needed.
Rectangle {
    id: view

    required property string meetingId

    // The player's own button was.
    signal fullscreenPressed()

    color: media.kind === SharedMediaModel.Nothing ? Theme.room : Theme.film
    Theme.ofMeeting: true

    SharedMediaModel {
        id: media
        meetingId: view.meetingId
    }
    Loader {
        id: player

        readonly property string file: ["", "VideoPlayer.qml", "FilmPlayer.qml"][media.kind]

        anchors.fill: parent
        // Also the first one. Asking once more at the end would make a second player.
        onFileChanged: {
            if (file === "")
                source = "";
            else
                setSource(file, { meetingId: view.meetingId });
        }
    }
    Connections {
        target: player.item
        ignoreUnknownSignals: true
        function onFullscreenPressed() {
            view.fullscreenPressed();
        }
    }
    Binding {
        target: player.item
        property: "muted"
        value: media.muted
        when: player.status === Loader.Ready
    }

    Row {
        anchors.left: parent.left
        anchors.bottom: parent.bottom
        anchors.margins: Theme.spaceM
        spacing: Theme.spaceS
        visible: media.kind !== SharedMediaModel.Nothing && media.driver !== ""

        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: Math.min(note.implicitWidth + 20, view.width - 24 - 8 - mute.width)
            height: 30
            radius: Theme.radius
            color: Theme.pictureText

            AppText {
                id: note
                anchors.centerIn: parent
                width: Math.min(Math.ceil(implicitWidth), parent.width - 20)
                text: media.driver
                color: Theme.colorInk
                font.pixelSize: Theme.captionSize
                wrapMode: Text.NoWrap
                elide: Text.ElideRight
            }
        }
        AppIconButton {
            id: mute
            text: media.muted ? Texts.room_sharedMediaUnmute : Texts.room_sharedMediaMute
            iconName: media.muted ? "speaker-slash" : "speaker-high"
            radius: height / 2
            tint: Theme.colorInk
            fill: hovered ? Theme.pictureText : Theme.pictureDim
            onClicked: media.toggleMuted()
        }
    }
}
