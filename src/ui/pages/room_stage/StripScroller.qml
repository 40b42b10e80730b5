import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Widgets

// Scrolls the strip of people. It lies below their tiles and only knows how far it has gone.
Flickable {
    id: scroller

    required property bool lies
    required property real reach

    property real formerReach: 0
    readonly property bool turned: lies && Texts.rightToLeft
    readonly property real offset: !lies ? contentY : turned ? reach - contentX : contentX
    // What the tiles are moved by.
    readonly property real offsetX: lies ? turned ? -offset : offset : 0
    readonly property real offsetY: lies ? 0 : offset

    contentWidth: lies ? width + reach : width
    contentHeight: lies ? height : height + reach
    boundsBehavior: Flickable.StopAtBounds
    interactive: reach > 0
    activeFocusOnTab: interactive
    Accessible.role: Accessible.List
    Accessible.name: Texts.meeting_participantsSection

    onTurnedChanged: contentX = turned ? reach : 0
    // People come and go while the strip is scrolled.
    onReachChanged: {
        contentX = !lies ? 0 : turned ? Math.max(0, contentX + reach - formerReach) : Math.min(contentX, reach);
        contentY = lies ? 0 : Math.min(contentY, reach);
        formerReach = reach;
    }
    Keys.onUpPressed: contentY = Math.max(0, contentY - 127)
    Keys.onDownPressed: contentY = Math.min(lies ? 0 : reach, contentY + 127)
    Keys.onLeftPressed: contentX = Math.max(0, contentX - 168)
    Keys.onRightPressed: contentX = Math.min(lies ? reach : 0, contentX + 168)

    Behavior on contentY {
        enabled: !scroller.moving
        NumberAnimation { duration: 120; easing.type: Easing.OutCubic }
    }

    T.ScrollBar.vertical: AppScrollBar {
        visible: scroller.interactive && !scroller.lies
    }
}
