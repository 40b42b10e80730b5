import QtQuick
import Palvora.Theme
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
            spacing: Theme.spaceXs

            Icon {
                name: "phone-disconnect-fill"
                size: 18
                color: Theme.colorInk
            }
            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: "caret-down"
                size: 12
                color: Theme.colorInk
                visible: control.showChevron
            }
        }
    }
    background: Rectangle {
        radius: control.radius
        color: Theme.error
        PressTint { control: control }
    }
    ButtonTip { control: control }
}
