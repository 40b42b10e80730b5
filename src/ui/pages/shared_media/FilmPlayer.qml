import QtQuick
import QtMultimedia
import Palvora.Pages.SharedMedia
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A video file of the meeting.
Item {
    id: player

    required property string meetingId
    property alias muted: film.muted

    FilmModel {
        id: film

        // At the very end there is no picture any more, and the player would show one from long before.
        readonly property real lastPicture: media.duration > 0 ? media.duration - 100 : Infinity

        function tell() {
            const ended = media.mediaStatus === MediaPlayer.EndOfMedia;
            const playing = media.playbackState === MediaPlayer.PlayingState;
            // At its end it stops first, which would stop everybody a moment before.
            if (media.playbackState === MediaPlayer.StoppedState && !ended)
                return;
            report(ended ? FilmModel.Ended : playing ? FilmModel.Playing : FilmModel.Paused, media.position);
        }

        function goTo(place) {
            media.position = Math.min(place, lastPicture);
            // Since its end it would show nothing there.
            if (media.playbackState === MediaPlayer.StoppedState)
                media.pause();
        }

        meetingId: player.meetingId
        onPlayWanted: media.play()
        onPauseWanted: media.pause()
        onSeekWanted: position => goTo(position)
    }
    MediaPlayer {
        id: media
        source: film.source
        videoOutput: picture
        audioOutput: AudioOutput {
            muted: film.muted
        }
        onMediaStatusChanged: {
            if (mediaStatus === MediaPlayer.LoadedMedia || mediaStatus === MediaPlayer.BufferedMedia)
                film.ready();
            film.tell();
        }
        onSeekableChanged: if (media.seekable) film.findPlace()
        onPlaybackStateChanged: film.tell()
        onPositionChanged: film.tell()
        onErrorOccurred: (error, text) => film.breakOff(text)
    }
    VideoOutput {
        id: picture
        anchors.fill: parent
        anchors.bottomMargin: controls.visible ? 64 : 0
        visible: film.isReady && !film.failed
    }
    PlayerBar {
        id: controls
        anchors.left: parent.left
        anchors.right: parent.right
        anchors.bottom: parent.bottom
        anchors.margins: Theme.spaceL
        visible: film.isController && film.isReady && !film.failed
        playing: media.playbackState === MediaPlayer.PlayingState
        canSeek: media.seekable
        position: media.position
        duration: media.duration
        onToggled: {
            if (playing)
                return media.pause();
            // Whoever has come after its end sees the last picture.
            if (position >= film.lastPicture)
                film.goTo(0);
            media.play();
        }
        onSought: to => {
            film.choosePlace();
            film.goTo(to);
        }
    }
    Spinner {
        anchors.centerIn: parent
        visible: !film.isReady && !film.failed
        color: Theme.colorInk
    }
    AppText {
        anchors.centerIn: parent
        width: Math.min(implicitWidth, parent.width - 32)
        visible: film.failed
        text: Texts.room_sharedMediaFileUnavailable
        color: Theme.colorInkSoft
        horizontalAlignment: Text.AlignHCenter
    }
}
