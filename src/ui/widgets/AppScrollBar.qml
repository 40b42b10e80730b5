import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

T.ScrollBar {
    id: control

    Accessible.ignored: true
    implicitWidth: vertical ? 10 : 100
    implicitHeight: vertical ? 100 : 10
    padding: Theme.spaceXxs
    minimumSize: 0.08
    visible: policy !== T.ScrollBar.AlwaysOff && size < 1

    Component.onCompleted: Layers.keepTurning(parent)

    contentItem: Rectangle {
        implicitWidth: 6
        implicitHeight: 6
        radius: 3
        color: Theme.text
        opacity: control.pressed ? 0.45 : control.hovered ? 0.35
               : control.active || control.policy === T.ScrollBar.AlwaysOn ? 0.2 : 0
        Behavior on opacity { NumberAnimation { duration: Theme.slow } }
    }
}
