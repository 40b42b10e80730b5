import QtQuick

// The message under the pointer. Rows move under a pointer that rests, and do not always hear that
// it has left them.
HoverHandler {
    id: pointer

    required property ListView list
    property Item row

    readonly property real contentY: list.contentY

    function look() {
        const place = list.contentItem.mapFromItem(parent, point.position);
        if (!hovered)
            row = null;
        else if (!row || !row.offersAt(place))
            row = list.itemAt(place.x, place.y);
    }

    onHoveredChanged: look()
    onPointChanged: look()
    onContentYChanged: look()
}
