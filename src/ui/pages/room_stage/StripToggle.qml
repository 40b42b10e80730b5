import QtQuick
import Palvora.Texts
import Palvora.Widgets

// Puts the strip of people away and brings it back.
Pressable {
    id: control

    required property bool collapsed

    text: Texts.meeting_participantsSection
    radius: 6
    Accessible.checkable: true
    Accessible.checked: !collapsed

    background: Rectangle {
        radius: control.radius
        color: control.hovered ? "#1FFFFFFF" : "transparent"
        Behavior on color { ColorAnimation { duration: 120 } }
    }
    contentItem: Item {
        Icon {
            anchors.centerIn: parent
            name: control.collapsed ? "caret-left" : "caret-right"
            size: 16
            color: control.hovered ? "#FFFFFF" : "#99FFFFFF"
        }
    }
}
