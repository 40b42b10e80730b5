import QtQuick
import Palvora.Theme

// The box of everything that is typed or chosen in a form.
Rectangle {
    property bool active: false
    property bool wrong: false
    property bool hovered: false

    radius: Theme.radius
    color: Theme.field
    border.width: active ? 2 : 1
    border.color: wrong ? Theme.error : active ? Theme.primary : hovered ? Theme.borderStrong : Theme.border
}
