import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// The red button that leaves the meeting. The chevron tells that a menu follows.
T.Button {
    id: control

    property bool showChevron: false

    implicitWidth: row.implicitWidth + 26
    implicitHeight: 40
    Accessible.name: text
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    HoverHandler {
        cursorShape: Qt.PointingHandCursor
    }

    contentItem: Item {
        Row {
            id: row
            anchors.centerIn: parent
            spacing: 12

            Icon {
                name: "phone-disconnect-fill"
                size: 28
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
        radius: 12
        color: control.down ? "#C40031" : control.hovered ? "#F5164D" : "#E90039"
        FocusRing {
            control: control
        }
    }
    AppToolTip {
        text: control.text
        visible: control.hovered || control.visualFocus
    }
}
