import QtQuick
import Palvora.Theme

// Somebody else's pointer on the board.
Item {
    id: cursor

    required property string name
    required property color color
    required property bool drawing
    required property real boardX
    required property real boardY
    property rect view
    property size area

    // Positions come a few times a second; between them the pointer glides.
    property real atX: boardX
    property real atY: boardY
    Behavior on atX { NumberAnimation { duration: 60 } }
    Behavior on atY { NumberAnimation { duration: 60 } }

    x: (atX - view.x) / view.width * area.width
    y: (atY - view.y) / view.height * area.height
    visible: x >= 0 && y >= 0 && x <= area.width && y <= area.height

    Rectangle {
        readonly property real reach: cursor.drawing ? 5 : 7

        x: -reach - 0.75
        y: -reach - 0.75
        width: 2 * reach + 1.5
        height: width
        radius: width / 2
        color: "transparent"
        border.width: 1.5
        border.color: cursor.color
    }
    Rectangle {
        x: -3
        y: -3
        width: 6
        height: 6
        radius: 3
        color: cursor.color
        visible: cursor.drawing
    }
    Text {
        x: 10
        y: -4
        width: Math.min(implicitWidth, 160)
        text: cursor.name
        textFormat: Text.PlainText
        elide: Text.ElideRight
        color: cursor.color
        font.family: Theme.fontFamily
        font.pixelSize: Theme.tinySize
        font.weight: Font.Medium
    }
}
