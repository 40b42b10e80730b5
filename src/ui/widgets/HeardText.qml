import QtQuick
import Palvora.Widgets

// Text that stands by itself, which screen readers read. The text in a control is the control's name.
AppText {
    Accessible.role: Accessible.StaticText
    Accessible.name: text
}
