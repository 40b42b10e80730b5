import QtQuick
import Palvora.Widgets

// Leaves the meeting. The chevron tells that a question follows.
Pressable {
    id: control

    property bool showChevron: false

    implicitWidth: row.implicitWidth + 36
    implicitHeight: 38
    radius: height / 2

    contentItem: Item {
        Row {
            id: row
            anchors.centerIn: parent
            spacing: 4

            Icon {
                name: "phone-disconnect-fill"
                size: 18
                color: "#FFFFFF"
            }
            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: "caret-down"
                size: 12
                color: "#FFFFFF"
                visible: control.showChevron
            }
        }
    }
    background: Rectangle {
        radius: control.radius
        color: control.down ? "#C81E1E" : control.hovered ? "#F25555" : "#EF4444"
    }
    AppToolTip {
        y: -height - 6
        text: control.text
        visible: control.hovered || control.visualFocus
    }
}
