import QtQml.Models
import QtQuick
import Palvora.Pages.RoomStage
import Palvora.Texts

// The people of the meeting, and what they look at together. Everybody keeps his tile, whatever
// the stage is about: it glides to its new place.
FocusScope {
    id: stage

    required property string meetingId

    // How far a page is drawn aside while it is swiped.
    property real drawn: 0

    clip: true
    Keys.onPressed: event => {
        const by = event.key === Qt.Key_PageDown ? 1 : event.key === Qt.Key_PageUp ? -1 : 0;
        event.accepted = by !== 0 && model.pages > 1;
        if (event.accepted)
            model.turnPage(by);
    }

    StageModel {
        id: model
        meetingId: stage.meetingId
        size: Qt.size(stage.width, stage.height)
        pixelRatio: Screen.devicePixelRatio
        shown: stage.visible
        mirrored: Texts.rightToLeft
        onFullscreenWanted: presentation.item?.openFullscreen()
    }

    StripScroller {
        id: scroller
        x: model.strip.x
        y: model.strip.y
        width: model.strip.width
        height: model.strip.height
        lies: model.stripIsRow
        reach: model.stripReach
        onOffsetChanged: model.scrollStrip(offset)
    }

    Loader {
        id: presentation
        anchors.fill: parent
        active: model.kind === StageModel.Presentation
        sourceComponent: PresentationLayout {
            model: model
        }
    }
    Loader {
        x: model.main.x
        y: model.main.y
        width: model.main.width
        height: model.main.height
        active: model.people === 0
        sourceComponent: WaitingPlaceholder {
            text: Texts.room_waitingForParticipants
        }
    }

    Item {
        id: everywhere
        anchors.fill: parent
    }
    // Long strips end where they end, also for tiles that are only partly in sight.
    Item {
        id: stripPane
        x: model.strip.x
        y: model.strip.y
        width: model.strip.width
        height: model.strip.height
        clip: model.stripReach > 0
    }
    Instantiator {
        model: model.tiles
        delegate: ParticipantTile {
            id: tile

            required place
            required property bool scrolls
            required property bool floats
            readonly property bool inPane: scrolls && !moving

            parent: inPane ? stripPane : everywhere
            z: floats ? 2 : speaking ? 1 : 0
            glides: model.gliding
            shift: {
                const x = (scrolls ? -scroller.offsetX : stage.drawn) - (inPane ? stripPane.x : 0);
                const y = (scrolls ? -scroller.offsetY : 0) - (inPane ? stripPane.y : 0);
                return Qt.point(x, y);
            }
            meetingId: stage.meetingId
            wide: model.wide
            localIsMirrored: model.localIsMirrored
            onFitToggled: model.toggleFit(identity)
            onUnpinned: model.unpin(identity)
        }
    }

    StripToggle {
        x: model.toggle.x
        y: model.toggle.y
        width: model.toggle.width
        height: model.toggle.height
        visible: width > 0
        collapsed: model.stripCollapsed
        onClicked: model.toggleStrip()
    }

    PageSwipe {
        anchors.fill: parent
        stageModel: model
        onDrawnChanged: stage.drawn = drawn
    }
    Repeater {
        model: model.kind === StageModel.Gallery && model.pages > 1 ? [-1, 1] : []
        PageArrow {
            required property int modelData
            anchors.verticalCenter: parent.verticalCenter
            x: (modelData < 0) !== Texts.rightToLeft ? 4 : stage.width - width - 4
            forward: modelData > 0
            enabled: forward ? model.page < model.pages - 1 : model.page > 0
            onClicked: model.turnPage(modelData)
        }
    }
}
