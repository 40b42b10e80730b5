import QtQuick
import Palvora.Theme

// The box of everything that is typed or chosen in a form.
Rectangle {
    property bool active: false
    property bool wrong: false
    property bool hovered: false
    property ThemeColors colors: Theme

    radius: Theme.radius
    color: colors.field
    border.width: active ? 2 : 1
    border.color: wrong ? colors.error : active ? colors.primary : hovered ? colors.borderStrong : colors.border
}
