import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

// Shows `value` and asks for the opposite with toggleRequested(); it never changes by itself.
T.AbstractButton {
    id: control

    property bool value: false
    property ThemeColors colors: Theme

    signal toggleRequested(bool value)

    readonly property bool atRight: value !== mirrored

    implicitWidth: 30 + leftPadding + rightPadding
    implicitHeight: 16.154 + topPadding + bottomPadding
    horizontalPadding: 6
    verticalPadding: 8
    opacity: enabled ? 1 : 0.5
    onClicked: toggleRequested(!value)

    Accessible.name: text
    Accessible.role: Accessible.CheckBox
    Accessible.checkable: true
    Accessible.checked: value

    HoverHandler {
        cursorShape: control.enabled ? Qt.PointingHandCursor : Qt.ForbiddenCursor
    }

    contentItem: Item {
        Rectangle {
            x: control.atRight ? 0 : parent.width - width
            anchors.verticalCenter: parent.verticalCenter
            width: 25.385
            height: 9.231
            radius: height / 2
            color: control.value ? Qt.tint(control.colors.primary, "#6FFFFFFF") : "#66686A"
            Behavior on x { NumberAnimation { duration: Theme.normal; easing.type: Easing.InOutQuad } }
            Behavior on color { ColorAnimation { duration: Theme.normal } }
        }
        Rectangle {
            x: control.atRight ? parent.width - width : 0
            width: 16.154
            height: 16.154
            radius: height / 2
            color: control.value ? control.colors.primary : "#C4C4C4"
            Behavior on x { NumberAnimation { duration: Theme.normal; easing.type: Easing.InOutQuad } }
            Behavior on color { ColorAnimation { duration: Theme.normal } }
        }
    }
    background: Rectangle {
        color: "transparent"
        radius: 8
        FocusRing { control: control; colors: control.colors; anchors.margins: 0; radius: 10 }
    }
}
