import QtQuick
import Palvora.Theme
import Palvora.Texts
import Palvora.Widgets

// A picture of the icon set, by its own name ("magnifying-glass") or by the asset's ("room/chat",
// "assets/icons/room/chat.svg"). The colour "transparent" keeps the picture's own colours.
Image {
    required property string name
    property real size: 20
    property color color: Theme.text

    width: size
    height: size
    sourceSize: Qt.size(size, size)
    source: Icons.source(name, color)
    mirror: Texts.rightToLeft && Icons.isDirectional(name)
    fillMode: Image.PreserveAspectFit
    Accessible.ignored: true
}
