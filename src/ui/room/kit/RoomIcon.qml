import QtQuick
import Palvora.Widgets

// A glyph of the meeting room: a picture of the icon set ("assets/icons/room/chat.svg") or, where
// there is none, the fallback ("monitor"). The colour "transparent" keeps the picture's own colours.
Item {
    id: glyph

    property string icon
    property string fallbackIcon
    property real size: 20
    property color color: "transparent"

    readonly property string shown: icon || fallbackIcon

    implicitWidth: size
    implicitHeight: size
    Accessible.ignored: true

    Icon {
        anchors.left: parent.left
        name: glyph.shown
        size: glyph.size
        color: glyph.color
        visible: glyph.shown !== ""
    }
}
