import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppIconButton {
    text: Texts.room_tileUnpin
    iconName: "push-pin-fill"
    iconSize: 18
    padding: Theme.spaceSign
    radius: 6
    tint: Theme.attention
    fill: Theme.pictureText
}
