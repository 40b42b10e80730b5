import QtQuick
import Palvora.Theme

// The sheet that menus, selects and pickers are written on.
Rectangle {
    radius: Theme.radius
    color: Theme.popup
    border.width: 1
    border.color: Theme.popupBorder

    Shadow {
        spread: Theme.spaceXl
        color: Theme.popupShadow
    }
}
