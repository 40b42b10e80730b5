import QtQuick
import Palvora.Widgets

// Where a conversation is read. Whatever changes the height of its rows, or its own, its end stays in
// sight, and elsewhere the lowest row in sight keeps its place. Only who scrolls goes elsewhere.
BeforePicture {
    id: place

    required property ListView list  // the newest row is the first, and at the bottom
    property bool barHeld: false
    // What comes then is brought into sight.
    property bool atEnd: true

    readonly property bool scrolls: list.moving || barHeld
    // Whether that leads away from the end: taken for granted until the list has moved.
    property bool leaves: false
    property bool sticks: true
    property Item lowest
    property real lowestAt

    readonly property real contentY: list.contentY
    readonly property real extent: list.contentHeight + list.height
    property real lastY  // before the present one

    function toEnd() {
        list.cancelFlick();
        sticks = true;
        call();
    }
    // Not while the list lays out its rows: its measures change one after the other.
    function look() {
        const end = list.originY + list.contentHeight - list.height;
        atEnd = !leaves && end - list.contentY <= 64;
    }

    onScrollsChanged: {
        sticks = !scrolls && list.atYEnd;
        leaves = scrolls;
        call();
    }
    onLeavesChanged: if (leaves) atEnd = false
    onContentYChanged: {
        // The list's velocity tells it a picture later, and on a busy machine that is long.
        if (scrolls)
            leaves = contentY < lastY;
        lastY = contentY;
        lowest = list.itemAt(0, contentY + list.height - 1);
        lowestAt = lowest ? lowest.y - contentY - list.height : 0;
        look();
    }
    onExtentChanged: call()
    // The list itself keeps the place of rows only when others change out of sight.
    onDue: {
        if (sticks) {
            list.positionViewAtBeginning();
        } else if (lowest && !scrolls) {
            list.contentY = lowest.y - lowestAt - list.height;
            list.returnToBounds();
        }
        look();
    }
}
