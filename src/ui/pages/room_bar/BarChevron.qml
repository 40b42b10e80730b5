import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Widgets

// Opens the menu that belongs to the button before it.
AnchoredMenuButton {
    required property BarMenu menu

    entries: menu.entries
    iconName: "caret-down"
    iconSize: 12
    tint: "#FFFFFF"
    above: true
    opensOnPress: true
    gap: 16
    horizontalPadding: 5
    verticalPadding: 16
    onSelected: value => menu.choose(value)
}
