import QtQuick
import Palvora.Theme
import Palvora.Widgets

// The heading of a part of a panel.
AppText {
    width: parent ? parent.width : implicitWidth
    font.pixelSize: Theme.captionSize
    font.weight: Font.Medium
    Accessible.role: Accessible.Heading
    Accessible.name: text
}
