import QtQuick
import Palvora.Texts
import Palvora.Widgets

AppIconButton {
    required property bool forward

    text: forward ? Texts.hosts_next : Texts.hosts_previous
    iconName: forward ? "caret-right" : "caret-left"
    iconSize: 22
    padding: 5
    radius: 8
    tint: "#FFFFFF"
    fill: enabled ? "#99303030" : "transparent"
}
