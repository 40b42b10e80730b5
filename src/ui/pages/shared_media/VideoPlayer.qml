import QtQuick
import Palvora.Pages.SharedMedia
import Palvora.Theme
import Palvora.Widgets

// A video of the public video site: its player, or the way to it.
Item {
    id: player

    required property string meetingId
    property alias muted: video.muted

    signal fullscreenPressed()

    WebVideoModel {
        id: video
        meetingId: player.meetingId
        onPageChanged: if (!canShowPages) giveUp()
        onFullscreenPressed: player.fullscreenPressed()
    }
    // The browser comes with the first video: it would slow every start of the program.
    Loader {
        readonly property bool wanted: video.canShowPages && !video.failed

        anchors.fill: parent
        onWantedChanged: {
            if (wanted)
                setSource("WebPlayer.qml", { video: video });
            else
                source = "";
        }
        onStatusChanged: if (status === Loader.Error) video.giveUp()
    }
    Spinner {
        anchors.centerIn: parent
        visible: video.isSilent && !video.failed
        color: Theme.colorInk
    }
    Loader {
        anchors.fill: parent
        active: video.failed
        sourceComponent: VideoCard {
            meetingId: player.meetingId
            reason: video.reason
            diagnostic: video.diagnostic
            isGone: video.isGone
        }
    }
}
