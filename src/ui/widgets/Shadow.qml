import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A soft shadow under the rectangle that it stands in: one small blurred picture, stretched between
// its corners.
BorderImage {
    id: shadow

    property real radius: parent.radius
    property real spread: Theme.spaceL
    property color color: Theme.shadow

    readonly property int corner: Shadows.corner(radius, spread)

    anchors.fill: parent
    anchors.margins: -spread
    anchors.topMargin: -spread + drop
    anchors.bottomMargin: -spread - drop
    readonly property real drop: Math.round(spread / 4)
    z: -1
    source: Shadows.source(radius, spread, color)
    border { left: corner; top: corner; right: corner; bottom: corner }
}
