import QtQuick
import Palvora.Theme

// Pictures a stroke width: thin, medium or thick. Any other width is shown as medium.
Rectangle {
    required property int strokeWidth

    implicitWidth: [4, 9, 14][strokeWidth] ?? 9
    implicitHeight: implicitWidth
    radius: width / 2
    color: Theme.colorInk
}
