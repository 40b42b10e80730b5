import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Theme
import Palvora.Widgets

// The whiteboard as the meeting room places it.
Window {
    id: window

    readonly property bool upright: !content.Theme.wide && height > width

    visible: true
    color: content.Theme.page

    Item {
        id: content
        anchors.fill: parent
        Theme.ofMeeting: true

        WhiteboardToolbar {
            id: tools
            meetingId: "m1"
            vertical: !window.upright
            x: vertical ? 12 : (parent.width - width) / 2
            y: vertical ? 12 : parent.height - height - 12
            width: vertical ? implicitWidth : parent.width - 24
            height: vertical ? parent.height - 24 : implicitHeight
        }
        WhiteboardCanvas {
            meetingId: "m1"
            x: window.upright ? 12 : tools.width + 24
            y: 12
            width: parent.width - x - 12
            height: (window.upright ? tools.y : parent.height) - 24
        }
        TextInput { objectName: "chat" }
    }
    AppOverlay {}
}
