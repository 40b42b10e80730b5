import QtQuick
import Palvora.Pages.RoomStage
import Palvora.Texts
import Palvora.Theme

// Turns the gallery's pages by drawing them aside, with the pointer or a touchpad.
Item {
    id: swipe

    required property StageModel stageModel
    // How far the page is drawn aside now.
    property real drawn: 0

    readonly property bool usable: stageModel.kind === StageModel.Gallery && stageModel.pages > 1

    function pageTowards(distance: real): int {
        return (distance < 0) !== Texts.rightToLeft ? 1 : -1;
    }

    DragHandler {
        id: drag
        property int side: 0

        enabled: swipe.usable
        target: null
        // A press that trembles is still the button's, or the menu's above the page.
        grabPermissions: PointerHandler.CanTakeOverFromHandlersOfDifferentType | PointerHandler.ApprovesTakeOverByAnything
        yAxis.enabled: false
        onActiveTranslationChanged: {
            const distance = activeTranslation.x;
            if (!active || distance === 0)
                return;
            back.stop();
            const next = swipe.pageTowards(distance);
            if (next !== side) {
                side = next;
                swipe.stageModel.peekAtPage(next);
            }
            const more = next > 0 ? swipe.stageModel.page < swipe.stageModel.pages - 1 : swipe.stageModel.page > 0;
            swipe.drawn = more ? distance : distance / 4;
        }
        onActiveChanged: {
            if (active)
                return;
            swipe.stageModel.turnPage(Math.abs(swipe.drawn) > 0.2 * swipe.width ? side : 0);
            side = 0;
            back.start();
        }
    }
    WheelHandler {
        property real gathered: 0

        enabled: swipe.usable
        orientation: Qt.Horizontal
        acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
        onWheel: event => {
            if (rest.running)
                return;
            gathered += event.angleDelta.x;
            if (Math.abs(gathered) < 120)
                return;
            swipe.stageModel.turnPage(swipe.pageTowards(gathered));
            gathered = 0;
            rest.start();
        }
    }
    // One push of the touchpad turns one page.
    Timer {
        id: rest
        interval: 400
    }
    NumberAnimation {
        id: back
        target: swipe
        property: "drawn"
        to: 0
        duration: Theme.slow
        easing.type: Easing.OutCubic
    }
}
