import QtQuick
import Palvora.Widgets

// A small button that lies on a picture.
AppIconButton {
    radius: 8
    padding: 7
    tint: "#FFFFFF"
    fill: hovered ? "#CC000000" : "#8C000000"
}
