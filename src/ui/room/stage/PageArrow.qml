import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppIconButton {
    required property bool forward

    text: forward ? Texts.hosts_next : Texts.hosts_previous
    iconName: forward ? "caret-right" : "caret-left"
    iconSize: 22
    padding: 5
    radius: Theme.radius
    tint: Theme.colorInk
    fill: enabled ? Theme.pictureDim : "transparent"
}
