import QtQuick
import Palvora.Texts
import Palvora.Widgets

AppIconButton {
    text: Texts.room_tileUnpin
    iconName: "push-pin-fill"
    iconSize: 18
    padding: 6
    radius: 6
    tint: "#FDB139"
    fill: hovered ? "#8C1E3A5F" : "#8C000000"
}
