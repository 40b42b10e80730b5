import QtQuick
import Palvora.Pages.RoomStage
import Palvora.Texts
import Palvora.Theme

// The large area while somebody shares a screen.
Item {
    id: layout

    required property StageModel model
    readonly property bool isFullscreen: fullscreen.active

    function openFullscreen() {
        fullscreen.active = true;
    }

    StageBanner {
        x: layout.model.banner.x
        y: layout.model.banner.y
        width: layout.model.banner.width
        height: layout.model.banner.height
        visible: height > 0
        icon: "monitor-arrow-up"
        tint: Theme.secondary
        text: Texts.room_sharesScreen(layout.model.sharedScreen.name)
        speaker: layout.model.speakerName
        people: layout.model.people
    }
    Item {
        id: main
        x: layout.model.main.x
        y: layout.model.main.y
        width: layout.model.main.width
        height: layout.model.main.height

        ScreenShareView {
            id: view
            anchors.fill: parent
            screen: layout.model.sharedScreen
            scaleToFit: layout.model.scaleToFit
            handInset: chip.visible ? chip.width + 2 * Theme.spaceS : Theme.spaceS
            onDoubleTapped: layout.openFullscreen()
        }
        // Around the picture: on a bright one it would not be seen.
        Rectangle {
            anchors.fill: parent
            anchors.margins: -border.width
            visible: layout.model.wide
            radius: Theme.radiusCard + border.width
            color: "transparent"
            border.width: 1
            border.color: Theme.colorDisc
        }
        SharerChip {
            id: chip
            anchors.left: parent.left
            anchors.top: parent.top
            anchors.margins: Theme.spaceS
            visible: layout.model.wide
            name: layout.model.sharedScreen.name
        }
        BandwidthNotice {
            anchors.left: parent.left
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            anchors.margins: Theme.spaceS
            shown: layout.model.isStarved && !layout.model.sharedScreen.isLocal
        }
        StageButton {
            anchors.right: parent.right
            anchors.top: parent.top
            anchors.margins: Theme.spaceS
            text: Texts.room_fullscreenHint
            iconName: "corners-out"
            onClicked: layout.openFullscreen()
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
        sourceComponent: FullscreenScreen {
            identity: layout.model.sharedScreen.identity
            onClosed: fullscreen.active = false
        }
    }
}
