import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A soft shadow under the rectangle that it stands in.
SoftPatch {
    readonly property real drop: Math.round(spread / 4)

    anchors.fill: parent
    anchors.margins: -spread
    anchors.topMargin: -spread + drop
    anchors.bottomMargin: -spread - drop
    z: -1
    radius: parent.radius
    spread: Theme.spaceL
    color: Theme.shadow
}
