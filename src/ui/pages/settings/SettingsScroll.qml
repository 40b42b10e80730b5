import QtQuick
import Palvora.Frames
import Palvora.Theme

// A column of settings, not too wide to read.
PageScroll {
    id: view

    property real margin: Theme.spaceXl
    default property alias content: column.data

    clip: true
    contentHeight: column.height + 2 * margin

    Column {
        id: column
        anchors.left: parent.left
        anchors.leftMargin: view.margin
        y: view.margin
        width: Math.min(view.width - 2 * view.margin, 760)
        spacing: Theme.spaceXl
    }
}
