import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Scrolls the strip of people. It lies below their tiles and only knows how far it has gone.
Flickable {
    id: scroller

    required property bool lies
    required property real reach

    readonly property bool turned: lies && Texts.rightToLeft
    readonly property real offset: lies ? contentX : contentY
    // What the tiles are moved by.
    readonly property real offsetX: lies ? turned ? -offset : offset : 0
    readonly property real offsetY: lies ? 0 : offset

    // Where one reads from the right the strip begins there. It has nothing to draw that would stand
    // the wrong way round.
    transform: Scale {
        origin.x: scroller.width / 2
        xScale: scroller.turned ? -1 : 1
    }

    contentWidth: lies ? width + reach : width
    contentHeight: lies ? height : height + reach
    boundsBehavior: Flickable.StopAtBounds
    interactive: reach > 0
    activeFocusOnTab: interactive
    Accessible.role: Accessible.List
    Accessible.name: Texts.meeting_participantsSection

    function step(by: real) {
        contentX = Math.max(0, Math.min(lies ? reach : 0, contentX + (turned ? -by : by)));
    }

    // People come and go while the strip is scrolled.
    onReachChanged: {
        contentX = lies ? Math.min(contentX, reach) : 0;
        contentY = lies ? 0 : Math.min(contentY, reach);
    }
    Keys.onUpPressed: contentY = Math.max(0, contentY - 127)
    Keys.onDownPressed: contentY = Math.min(lies ? 0 : reach, contentY + 127)
    Keys.onLeftPressed: step(-168)
    Keys.onRightPressed: step(168)

    Behavior on contentY {
        enabled: !scroller.moving
        NumberAnimation { duration: Theme.quick; easing.type: Easing.OutCubic }
    }

    T.ScrollBar.vertical: AppScrollBar {
        visible: scroller.interactive && !scroller.lies
    }
}
