import QtQuick
import Palvora.Theme

// Shows `value` and asks for the opposite with toggleRequested(); it never changes by itself.
Pressable {
    id: control

    property bool value: false

    signal toggleRequested(bool value)

    // How far the knob has gone. The places themselves are not animated: they change with the layout.
    property real way: value ? 1 : 0
    Behavior on way { NumberAnimation { duration: Theme.normal; easing.type: Easing.InOutQuad } }
    readonly property real fromLeft: mirrored ? 1 - way : way

    rapid: true
    radius: 10
    ringGap: 0
    implicitWidth: 30 + leftPadding + rightPadding
    implicitHeight: 16.154 + topPadding + bottomPadding
    horizontalPadding: Theme.spaceSign
    verticalPadding: Theme.spaceS
    opacity: enabled ? 1 : 0.5
    onClicked: toggleRequested(!value)

    Accessible.role: Accessible.CheckBox
    Accessible.checkable: true
    Accessible.checked: value

    contentItem: Item {
        Rectangle {
            x: (1 - control.fromLeft) * (parent.width - width)
            anchors.verticalCenter: parent.verticalCenter
            width: 25.385
            height: 9.231
            radius: height / 2
            color: control.value ? Qt.alpha(Theme.primary, 0.5) : Theme.switchTrack
            Behavior on color { ColorAnimation { duration: Theme.normal } }
        }
        Rectangle {
            x: control.fromLeft * (parent.width - width)
            width: 16.154
            height: 16.154
            radius: height / 2
            color: control.value ? Theme.primary : Theme.switchKnob
            Behavior on color { ColorAnimation { duration: Theme.normal } }

            // Without colours the knob of one looks like the track of the other.
            Icon {
                anchors.centerIn: parent
                name: "check-bold"
                size: 10
                color: Theme.primaryInk
                visible: control.value
            }
        }
    }
}
