import QtQuick
import Palvora.Theme

// One of several choices side by side; with `several`, each is a yes or no of its own.
Pressable {
    id: control

    property bool chosen: false
    property bool several: false
    property string iconName: !several ? "" : chosen ? "check" : "square"

    implicitWidth: Math.ceil(row.implicitWidth) + leftPadding + rightPadding
    implicitHeight: 34
    horizontalPadding: 14
    font.pixelSize: Theme.smallSize
    Accessible.role: several ? Accessible.CheckBox : Accessible.RadioButton
    Accessible.checkable: true
    Accessible.checked: chosen

    contentItem: Item {
        Row {
            id: row
            anchors.centerIn: parent
            spacing: Theme.spaceSign
            Icon {
                name: control.iconName
                visible: name !== ""
                size: 16
                color: control.chosen ? Theme.primary : Theme.textSoft
                anchors.verticalCenter: parent.verticalCenter
            }
            AppText {
                text: control.text
                color: control.chosen ? Theme.primary : Theme.text
                font.pixelSize: control.font.pixelSize
                font.weight: Font.Medium
                wrapMode: Text.NoWrap
            }
        }
    }
    background: Rectangle {
        radius: Theme.radius
        color: control.chosen ? Theme.primarySoft : Theme.field
        border.width: control.chosen ? 1 : 0
        border.color: Theme.primary
        Rectangle {
            anchors.fill: parent
            radius: parent.radius
            color: Theme.hover
            visible: control.hovered
        }
    }
}
