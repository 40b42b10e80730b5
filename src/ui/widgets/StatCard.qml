import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A number to know, with its name. Cards beside each other are equally high.
Rectangle {
    id: card

    required property string label
    required property string value

    implicitHeight: name.implicitHeight + number.height + Theme.spaceXs + 2 * Theme.spaceL
    height: Math.max(implicitHeight, ...Array.from(parent?.children ?? []).map(item => item instanceof StatCard ? item.implicitHeight : 0))
    radius: Theme.radiusCard
    color: Theme.surface
    border.width: 1
    border.color: Theme.border
    Accessible.role: Accessible.StaticText
    Accessible.name: label + ": " + value

    AppText {
        id: name
        x: Theme.spaceL
        y: Theme.spaceL
        width: parent.width - 2 * x
        text: card.label
        soft: true
        font.pixelSize: Theme.smallSize
        maximumLineCount: 2
        elide: Text.ElideRight
    }
    AppText {
        id: number
        x: Theme.spaceL
        anchors.bottom: parent.bottom
        anchors.bottomMargin: Theme.spaceL
        // The same in every script.
        height: 30
        width: parent.width - 2 * x
        wrapMode: Text.NoWrap
        elide: Text.ElideRight
        text: card.value
        font.pixelSize: Theme.headingSize
        font.weight: Font.DemiBold
    }
}
