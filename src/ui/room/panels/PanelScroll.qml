import QtQuick
import Palvora.Frames
import Palvora.Theme

// The body of a panel whose parts stand one below the other.
PageScroll {
    id: scroll

    default property alias content: column.data
    property alias spacing: column.spacing

    anchors.fill: parent
    contentHeight: column.implicitHeight + 2 * column.y
    clip: true

    Column {
        id: column
        x: Theme.spaceL
        y: Theme.spaceL
        width: scroll.width - 2 * x
        spacing: Theme.spaceL
    }
}
