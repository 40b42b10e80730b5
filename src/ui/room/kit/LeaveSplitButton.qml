import QtQuick
import Palvora.Theme
import Palvora.Widgets

// The red button that leaves the meeting. The chevron tells that a menu follows.
Pressable {
    id: control

    property bool showChevron: false

    implicitWidth: row.implicitWidth + 26
    implicitHeight: 40
    radius: Theme.radiusCard

    contentItem: Item {
        Row {
            id: row
            anchors.centerIn: parent
            spacing: Theme.spaceM

            Icon {
                name: "phone-disconnect-fill"
                size: 28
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
        color: Theme.leave
        PressTint { control: control }
    }
    ButtonTip { control: control }
}
