import QtQuick

// A microphone or camera picture as large as the other glyphs beside it: the blank space that these
// pictures have around them stands over the edges.
Item {
    id: box

    required property string icon
    property real size: 20
    property color color: "transparent"

    implicitWidth: size
    implicitHeight: size

    RoomIcon {
        anchors.centerIn: parent
        icon: box.icon
        size: 40 * box.size / 28
        color: box.color
    }
}
