import QtQuick
import Palvora.RoomKit
import Palvora.Theme
import Palvora.Widgets

// Turns the camera or the microphone on and off, over the camera's picture.
Pressable {
    id: control

    required property string glyph
    property bool busy: false

    radius: Theme.radius
    padding: Theme.spaceSign
    implicitWidth: 40
    implicitHeight: 40
    opacity: enabled ? 1 : 0.5
    grave: !checked
    Accessible.role: Accessible.CheckBox
    Accessible.checked: checked

    contentItem: Item {
        RoomMediaIcon {
            anchors.centerIn: parent
            icon: control.glyph
            size: 28
            opacity: control.busy ? 0.6 : 1
        }
        Spinner {
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            size: 12
            color: Theme.colorInk
            visible: control.busy
        }
    }
    background: Rectangle {
        radius: control.radius
        color: Theme.colorInk
        opacity: control.down ? 0.2 : control.hovered ? 0.1 : 0
    }
    ButtonTip { control: control }
}
