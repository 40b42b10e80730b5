import QtQuick
import Palvora.Theme

// A number to know, with its name.
Rectangle {
    id: card

    required property string label
    required property string value

    implicitHeight: lines.height + 2 * Theme.spaceL
    radius: Theme.radiusCard
    color: Theme.surface
    border.width: 1
    border.color: Theme.border
    Accessible.role: Accessible.StaticText
    Accessible.name: label + ": " + value

    Column {
        id: lines
        x: Theme.spaceL
        y: Theme.spaceL
        width: parent.width - 2 * x
        spacing: Theme.spaceXs

        AppText {
            width: parent.width
            text: card.label
            soft: true
            font.pixelSize: Theme.smallSize
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
            Accessible.ignored: true
        }
        AppText {
            // The same in every script, so that cards in a line are equally high.
            height: 30
            width: parent.width
            horizontalAlignment: Text.AlignLeft
            verticalAlignment: Text.AlignVCenter
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
            text: card.value
            font.pixelSize: Theme.headingSize
            font.weight: Font.DemiBold
            Accessible.ignored: true
        }
    }
}
