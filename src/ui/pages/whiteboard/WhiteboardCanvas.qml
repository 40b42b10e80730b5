import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The shared board, as large as it fits into its place.
Item {
    id: canvas

    required property string meetingId
    // What is seen around the board, for its round corners.
    property color surroundings: Theme.room

    WhiteboardCanvasModel {
        id: board
        meetingId: canvas.meetingId
    }

    // Paper lies where the picture does not reach yet.
    Rectangle {
        anchors.fill: surface
        color: surface.paper
    }
    BoardSurface {
        id: surface

        readonly property bool hasRoom: canvas.width > 0 && canvas.height > 0

        // Whole pixels keep lines crisp.
        width: hasRoom ? Math.floor(Math.min(canvas.width, canvas.height * 16 / 9)) : 640
        height: Math.round(width * 9 / 16)
        x: Math.round((canvas.width - width) / 2)
        y: Math.round((canvas.height - height) / 2)
        board: board
        Accessible.role: Accessible.Canvas
        Accessible.name: Texts.room_whiteboardBanner

        PinchHandler {
            property real before: 1

            acceptedDevices: PointerDevice.TouchPad
            target: null
            onActiveChanged: before = 1
            onActiveScaleChanged: {
                board.pinch(centroid.position, activeScale / before);
                before = activeScale;
            }
        }

        Repeater {
            model: board.cursors
            RemoteCursor {
                view: board.view
                area: Qt.size(surface.width, surface.height)
            }
        }
    }

    // Covers the corners of the board: a clip would need a layer as large as the board.
    Rectangle {
        anchors.fill: surface
        anchors.margins: -Theme.radius
        radius: 2 * Theme.radius
        color: "transparent"
        border.width: Theme.radius
        border.color: canvas.surroundings
    }
}
