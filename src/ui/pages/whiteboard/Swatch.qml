import QtQuick
import Palvora.Theme

// One colour of the palette.
Rectangle {
    property bool selected: false
    property real diameter: 20

    implicitWidth: diameter
    implicitHeight: diameter
    radius: diameter / 2
    border.width: selected ? 2 : 1
    border.color: selected ? Theme.colorInk : Theme.colorInkIdle
}
