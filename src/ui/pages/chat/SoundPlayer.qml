import QtQuick
import QtMultimedia
import Palvora.Texts
import Palvora.Widgets

MediaPlayer {
    readonly property bool playing: playbackState === MediaPlayer.PlayingState
    // What is over begins anew.
    readonly property real place: mediaStatus === MediaPlayer.EndOfMedia ? 0 : position

    function toggle() {
        if (playing)
            pause();
        else
            play();
    }

    audioOutput: AudioOutput {}
    Component.onCompleted: play()
    onErrorOccurred: Toasts.show(Texts.chat_accessDenied)
}
