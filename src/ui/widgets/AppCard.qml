import QtQuick
import Palvora.Theme

// A white sheet for things that belong together. As high as its content unless told otherwise.
Rectangle {
    id: card

    default property alias content: holder.data
    property real padding: Theme.spaceXl
    property bool raised: true

    implicitWidth: holder.childrenRect.width + 2 * padding
    implicitHeight: holder.childrenRect.height + 2 * padding
    radius: Theme.radiusCard
    color: Theme.surface
    border.width: 1
    border.color: Theme.border

    Shadow {
        visible: card.raised
    }
    Item {
        id: holder
        anchors.fill: parent
        anchors.margins: card.padding
    }
}
