import QtQuick
import Palvora.Theme

// A white sheet for things that belong together. As high as its content unless told otherwise.
Rectangle {
    id: card

    default property alias content: holder.data
    property real padding: Theme.spaceXl
    property bool raised: true
    property ThemeColors colors: Theme

    implicitWidth: holder.childrenRect.width + 2 * padding
    implicitHeight: holder.childrenRect.height + 2 * padding
    radius: Theme.radiusCard
    color: colors.surface
    border.width: 1
    border.color: colors.border

    Shadow {
        visible: card.raised
        radius: card.radius
        spread: 14
        color: card.colors.shadow
    }
    Item {
        id: holder
        anchors.fill: parent
        anchors.margins: card.padding
    }
}
