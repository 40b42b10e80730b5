import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Theme
import Palvora.Widgets

// Opens the menu that belongs to the button before it.
AnchoredMenuButton {
    required property BarMenu menu

    entries: menu.entries
    iconName: "caret-down"
    iconSize: 12
    tint: Theme.colorInk
    above: true
    opensOnPress: true
    gap: 16
    horizontalPadding: 5
    verticalPadding: Theme.spaceL
    onSelected: value => menu.choose(value)
}
