import QtQuick
import Palvora.Pages.RoomStage
import Palvora.Pages.SharedMedia
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The large area while the meeting watches a video together.
Item {
    id: layout

    required property StageModel model
    readonly property bool isFullscreen: fullscreen.active
    readonly property string title: model.title || Texts.room_sharedMediaBanner

    function toggleFullscreen() {
        if (fullscreen.item)
            fullscreen.item.close();
        else
            fullscreen.active = true;
    }

    StageBanner {
        x: layout.model.banner.x
        y: layout.model.banner.y
        width: layout.model.banner.width
        height: layout.model.banner.height
        icon: "monitor-play"
        tint: AppColors.primaryLight
        text: layout.title

        AppIconButton {
            anchors.verticalCenter: parent.verticalCenter
            text: Texts.room_fullscreenHint
            iconName: "corners-out"
            iconSize: 18
            tint: Theme.colorInk
            onClicked: layout.toggleFullscreen()
        }
        AppButton {
            visible: layout.model.mayEnd
            kind: AppButton.Danger
            compact: true
            verticalPadding: Theme.spaceXs
            anchors.verticalCenter: parent.verticalCenter
            iconName: "stop-fill"
            text: Texts.room_sharedMediaStop
            onClicked: layout.model.end(StageModel.SharedMedia)
        }
    }
    Item {
        id: place
        x: layout.model.main.x
        y: layout.model.main.y
        width: layout.model.main.width
        height: layout.model.main.height

        // One player for both places, so that the video goes on while it changes between them. It
        // leaves the page before that closes: a film without a window stops.
        Item {
            id: player
            parent: fullscreen.item?.window ? fullscreen.item.place : place
            anchors.fill: parent

            SharedMediaView {
                anchors.fill: parent
                meetingId: layout.model.meetingId
                onFullscreenPressed: layout.toggleFullscreen()
            }
            // Behind the player, which answers itself whoever drives the video.
            TapHandler {
                onDoubleTapped: layout.toggleFullscreen()
            }
        }
    }
    Connections {
        target: layout.model
        function onPanelWanted() {
            fullscreen.item?.close();
        }
    }
    Loader {
        id: fullscreen
        active: false
        sourceComponent: FullscreenMedia {
            title: layout.title
            onClosed: fullscreen.active = false
        }
    }
}
