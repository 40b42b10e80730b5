import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A small button that lies on a picture.
AppIconButton {
    radius: Theme.radius
    padding: 7
    tint: Theme.colorInk
    fill: hovered ? Theme.pictureText : Theme.pictureDim
}
