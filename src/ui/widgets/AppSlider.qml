import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

T.Slider {
    id: control

    implicitWidth: 200
    implicitHeight: 28
    opacity: enabled ? 1 : 0.5

    background: Rectangle {
        x: control.leftPadding
        y: (control.height - height) / 2
        width: control.availableWidth
        height: 4
        radius: 2
        color: Theme.border
        Rectangle {
            x: control.mirrored ? parent.width - width : 0
            width: control.position * parent.width
            height: parent.height
            radius: 2
            color: Theme.primary
        }
    }
    handle: Rectangle {
        x: control.leftPadding + control.visualPosition * (control.availableWidth - width)
        y: (control.height - height) / 2
        width: 18
        height: 18
        radius: 9
        color: Theme.colorInk
        border.width: control.pressed ? 6 : 5
        border.color: Theme.primary
        FocusRing { control: control }
    }
}
