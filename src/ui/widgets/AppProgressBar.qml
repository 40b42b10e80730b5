import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

T.ProgressBar {
    id: control

    implicitWidth: 200
    implicitHeight: 6
    background: Rectangle {
        radius: 3
        color: Theme.border
    }
    contentItem: Item {
        clip: control.indeterminate
        Rectangle {
            id: bar
            x: control.indeterminate ? 0 : control.mirrored ? parent.width - width : 0
            width: parent.width * (control.indeterminate ? 0.35 : control.position)
            height: parent.height
            radius: 3
            color: Theme.primary
            NumberAnimation on x {
                running: control.indeterminate && control.visible
                from: -0.35 * control.width
                to: control.width
                duration: 1100
                loops: Animation.Infinite
            }
        }
    }
}
