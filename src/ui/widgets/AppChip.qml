import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

// One of several choices side by side.
T.AbstractButton {
    id: control

    property bool chosen: false
    property string iconName
    property ThemeColors colors: Theme

    implicitWidth: Math.ceil(row.implicitWidth) + leftPadding + rightPadding
    implicitHeight: 34
    horizontalPadding: 14
    font.pixelSize: Theme.smallSize
    Accessible.name: text
    Accessible.role: Accessible.RadioButton
    Accessible.checkable: true
    Accessible.checked: chosen

    HoverHandler {
        cursorShape: Qt.PointingHandCursor
    }

    contentItem: Item {
        Row {
            id: row
            anchors.centerIn: parent
            spacing: 6
            Icon {
                name: control.iconName
                visible: name !== ""
                size: 16
                color: control.chosen ? control.colors.primary : control.colors.textSoft
                anchors.verticalCenter: parent.verticalCenter
            }
            AppText {
                text: control.text
                color: control.chosen ? control.colors.primary : control.colors.text
                font.pixelSize: control.font.pixelSize
                font.weight: Font.Medium
                wrapMode: Text.NoWrap
            }
        }
    }
    background: Rectangle {
        radius: Theme.radius
        color: control.chosen ? control.colors.primarySoft : control.colors.field
        border.width: control.chosen ? 1 : 0
        border.color: control.colors.primary
        Rectangle {
            anchors.fill: parent
            radius: parent.radius
            color: control.colors.hover
            visible: control.hovered
        }
        FocusRing { control: control; colors: control.colors }
    }
}
