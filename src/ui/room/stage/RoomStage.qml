import QtQml.Models
import QtQuick
import Palvora.Pages.RoomStage
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The people of the meeting, and what they look at together. Everybody keeps his tile, whatever
// the stage is about: it glides to its new place.
FocusScope {
    id: stage

    required property string meetingId

    // How far a page is drawn aside while it is swiped.
    property real drawn: 0

    Theme.ofMeeting: true
    clip: true
    // What ends a video for everybody may come to where another button was.
    Unasked.matter: [plan.kind, plan.mayEnd].join()
    Keys.onPressed: event => {
        const by = event.key === Qt.Key_PageDown ? 1 : event.key === Qt.Key_PageUp ? -1 : 0;
        event.accepted = by !== 0 && plan.pages > 1;
        if (event.accepted)
            plan.turnPage(by);
    }

    StageModel {
        id: plan
        meetingId: stage.meetingId
        size: Qt.size(stage.width, stage.height)
        pixelRatio: Screen.devicePixelRatio
        shown: stage.visible
        covered: (presentation.item?.isFullscreen || media.item?.isFullscreen) ?? false
        mirrored: Texts.rightToLeft
        toolsThickness: board.item?.toolsThickness ?? 0
        onFullscreenWanted: presentation.item?.openFullscreen()
    }

    // Below everything: what stands on the pages is still pressed.
    PageSwipe {
        anchors.fill: parent
        stageModel: plan
        onDrawnChanged: stage.drawn = drawn
    }
    StripScroller {
        id: scroller
        x: plan.strip.x
        y: plan.strip.y
        width: plan.strip.width
        height: plan.strip.height
        lies: plan.stripIsRow
        reach: plan.stripReach
        onOffsetChanged: plan.scrollStrip(offset)
    }

    Loader {
        id: presentation
        anchors.fill: parent
        active: plan.kind === StageModel.Presentation
        sourceComponent: PresentationLayout {
            model: plan
        }
    }
    Loader {
        id: board
        anchors.fill: parent
        active: plan.kind === StageModel.Whiteboard
        sourceComponent: WhiteboardLayout {
            model: plan
        }
    }
    Loader {
        id: media
        anchors.fill: parent
        active: plan.kind === StageModel.SharedMedia
        sourceComponent: SharedMediaLayout {
            model: plan
        }
    }
    Loader {
        x: plan.main.x
        y: plan.main.y
        width: plan.main.width
        height: plan.main.height
        active: plan.people === 0
        sourceComponent: WaitingPlaceholder {
            text: plan.kind === StageModel.Gallery ? Texts.room_waitingForParticipant : Texts.room_waitingForParticipants
        }
    }

    Item {
        id: everywhere
        anchors.fill: parent
    }
    // Long strips end where they end, also for tiles that are only partly in sight.
    Item {
        id: stripPane
        x: plan.strip.x
        y: plan.strip.y
        width: plan.strip.width
        height: plan.strip.height
        clip: plan.stripReach > 0
    }
    Instantiator {
        model: plan.tiles
        delegate: ParticipantTile {
            id: tile

            required place
            required property bool scrolls
            required property bool floats
            readonly property bool inPane: scrolls && !moving

            parent: inPane ? stripPane : everywhere
            z: floats ? 2 : speaking ? 1 : 0
            glides: plan.gliding
            shift: {
                const x = (scrolls ? -scroller.offsetX : stage.drawn) - (inPane ? stripPane.x : 0);
                const y = (scrolls ? -scroller.offsetY : 0) - (inPane ? stripPane.y : 0);
                return Qt.point(x, y);
            }
            meetingId: stage.meetingId
            wide: plan.wide
            localIsMirrored: plan.localIsMirrored
            onMenuOpenChanged: plan.held = menuOpen ? sid : ""
            onFitToggled: plan.toggleFit(identity)
            onUnpinned: plan.unpin(identity)
        }
    }

    StripToggle {
        x: plan.toggle.x
        y: plan.toggle.y
        width: plan.toggle.width
        height: plan.toggle.height
        visible: width > 0
        collapsed: plan.stripCollapsed
        onClicked: plan.toggleStrip()
    }

    Repeater {
        model: plan.kind === StageModel.Gallery && plan.pages > 1 ? [-1, 1] : []
        PageArrow {
            required property int modelData
            y: plan.arrowsAt - height / 2
            x: (modelData < 0) !== Texts.rightToLeft ? 4 : stage.width - width - 4
            forward: modelData > 0
            visible: enabled || plan.wide
            enabled: forward ? plan.page < plan.pages - 1 : plan.page > 0
            onClicked: plan.turnPage(modelData)
        }
    }
}
