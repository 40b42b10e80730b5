import QtQuick

// The hand over something that can be pressed. It has an item of its own, as a handler makes its
// item take every mouse button: a right click would press as well.
Item {
    id: area

    property bool shown: true
    readonly property alias hovered: pointer.hovered

    anchors.fill: parent

    HoverHandler {
        id: pointer
        cursorShape: area.shown ? Qt.PointingHandCursor : Qt.ArrowCursor
    }
}
