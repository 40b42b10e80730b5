import QtQuick
import QtMultimedia
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Plays a film over the whole window.
FullScreenPopup {
    id: dialog

    title: Texts.chat_typeVideo

    function play(url: string) {
        open();
        player.source = url;
        player.play();
    }

    onClosed: {
        player.stop();
        player.source = "";
    }

    MediaPlayer {
        id: player
        videoOutput: picture
        audioOutput: AudioOutput {}

        readonly property bool playing: playbackState === MediaPlayer.PlayingState
        readonly property bool failed: error !== MediaPlayer.NoError
        readonly property bool ready: hasVideo || hasAudio

        function toggle() {
            if (playing)
                pause();
            else
                play();
        }
    }
    VideoOutput {
        id: picture
        anchors.fill: parent
        anchors.margins: Theme.spaceL
        anchors.bottomMargin: 64
        focus: true
        Keys.onSpacePressed: player.toggle()
        Accessible.role: Accessible.Graphic
        Accessible.name: dialog.title

        TapHandler { onTapped: player.toggle() }
    }
    Spinner {
        anchors.centerIn: picture
        color: Theme.colorInk
        visible: !player.ready && !player.failed
    }
    Icon {
        anchors.centerIn: picture
        name: player.failed ? "warning-circle" : "play-fill"
        size: player.failed ? 48 : 56
        color: Theme.colorInk
        visible: player.failed || (player.ready && !player.playing)
    }
    PlayerBar {
        anchors.left: parent.left
        anchors.right: parent.right
        anchors.bottom: parent.bottom
        anchors.margins: Theme.spaceL
        visible: player.ready
        playing: player.playing
        position: player.position
        duration: player.duration
        onToggled: player.toggle()
        onSought: to => player.position = to
    }
}
