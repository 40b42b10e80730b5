import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Widgets

// Puts the strip of people away and brings it back.
T.AbstractButton {
    id: control

    required property bool collapsed

    text: Texts.meeting_participantsSection
    Accessible.name: text
    Accessible.checkable: true
    Accessible.checked: !collapsed
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    HoverHandler { cursorShape: Qt.PointingHandCursor }

    background: Rectangle {
        radius: 6
        color: control.hovered || control.visualFocus ? "#1FFFFFFF" : "transparent"
        Behavior on color { ColorAnimation { duration: 120 } }
        FocusRing { control: control }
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
