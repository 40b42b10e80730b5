import QtQuick
import Palvora.Pages.Chat
import Palvora.Theme
import Palvora.Widgets

// A sound that plays in its place.
Rectangle {
    id: sound

    required property var attachment
    required property string meetingId
    required property color softInk
    required property color accent

    height: 56
    radius: 10
    color: Qt.alpha(accent, 0.14)

    AttachmentModel {
        id: file
        meetingId: sound.meetingId
        attachment: sound.attachment
        onPlayable: url => player.setSource("SoundPlayer.qml", { source: url })
    }
    Loader { id: player }
    // A press after a failure begins anew.
    Connections {
        target: player.item
        ignoreUnknownSignals: true
        function onErrorOccurred() {
            player.source = "";
        }
    }
    PlayerBar {
        anchors.fill: parent
        anchors.margins: Theme.spaceS
        tint: sound.accent
        sign: Theme.primaryInk
        soft: sound.softInk
        busy: file.opening
        playing: player.item?.playing ?? false
        canSeek: player.item !== null
        position: player.item?.place ?? 0
        duration: player.item?.duration || file.durationMs
        onSought: to => player.item.position = to
        onToggled: {
            if (player.item)
                player.item.toggle();
            else if (!file.opening)
                file.play();
        }
    }
}
