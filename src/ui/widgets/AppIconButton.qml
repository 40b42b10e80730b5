import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

// A button that shows a picture only. Its text is its tooltip and its accessible name.
T.Button {
    id: control

    required property string iconName
    property real iconSize: 20
    property ThemeColors colors: Theme
    property color tint: colors.textSoft
    property color fill: "transparent"
    property real radius: Theme.radius

    implicitWidth: iconSize + leftPadding + rightPadding
    implicitHeight: iconSize + topPadding + bottomPadding
    padding: 8
    opacity: enabled ? 1 : 0.4

    Accessible.name: text
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    HoverHandler {
        cursorShape: Qt.PointingHandCursor
    }

    contentItem: Item {
        Icon {
            anchors.centerIn: parent
            name: control.iconName
            size: control.iconSize
            color: control.tint
        }
    }
    background: Rectangle {
        radius: control.radius
        color: control.fill

        Rectangle {
            anchors.fill: parent
            radius: parent.radius
            color: control.colors.text
            opacity: control.down || control.checked ? 0.12 : control.hovered ? 0.06 : 0
            Behavior on opacity { NumberAnimation { duration: Theme.quick } }
        }
        FocusRing {
            control: control
            colors: control.colors
        }
    }

    Loader {
        active: (control.hovered || control.visualFocus) && control.text !== ""
        anchors.fill: parent
        sourceComponent: Item {
            AppToolTip {
                text: control.text
                visible: control.hovered || control.visualFocus
            }
        }
    }
}
