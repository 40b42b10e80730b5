import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A session where there is room for a table.
Pressable {
    id: line

    required property var held
    required property bool opened

    implicitHeight: 64
    horizontalPadding: Theme.spaceL
    text: held.title
    ringGap: -2
    Accessible.description: [held.state, held.duration].join(", ")

    contentItem: Item {
        SessionCells {
            anchors.left: parent.left
            anchors.right: arrow.left
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            columns: [
                { text: line.held.title, note: line.held.stateAndNumber },
                { text: line.held.day, note: line.held.hours },
                { text: line.held.duration },
                { text: String(line.held.attendees), icon: "user" }
            ]
        }
        Icon {
            id: arrow
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            name: line.opened ? "caret-up" : "caret-down"
            size: 16
            color: Theme.textSoft
        }
    }
    background: Rectangle {
        radius: line.radius
        color: line.down ? Theme.pressed : line.hovered ? Theme.hover : "transparent"
    }
}
