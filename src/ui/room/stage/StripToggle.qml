import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Puts the strip of people away and brings it back.
Pressable {
    id: control

    required property bool collapsed

    // The bar has a button for the panel of participants.
    text: Texts.room_speakerView + ", " + Texts.meeting_participantsSection
    radius: 6
    Accessible.checkable: true
    Accessible.checked: !collapsed

    background: Rectangle {
        radius: control.radius
        color: control.hovered ? Theme.colorLine : "transparent"
        Behavior on color { ColorAnimation { duration: Theme.quick } }
    }
    contentItem: Item {
        Icon {
            anchors.centerIn: parent
            name: control.collapsed ? "caret-left" : "caret-right"
            size: 16
            color: control.hovered ? Theme.colorInk : Theme.colorInkFaint
        }
    }
}
