import QtQuick
import Palvora.Theme

// Shows whether one of several is the chosen one.
Rectangle {
    property bool ticked: false
    property bool hovered: false

    implicitWidth: 18
    implicitHeight: 18
    radius: 9
    color: Theme.surface
    border.width: ticked ? 5.5 : 1.5
    border.color: ticked || hovered ? Theme.primary : Theme.textSoft
}
