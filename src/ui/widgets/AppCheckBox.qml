import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

T.CheckBox {
    id: control

    implicitWidth: Math.ceil(contentItem.implicitWidth) + leftPadding + rightPadding
    implicitHeight: Math.max(20, contentItem.implicitHeight) + topPadding + bottomPadding
    padding: Theme.spaceXs
    spacing: 10
    font.pixelSize: Theme.bodySize
    opacity: enabled ? 1 : 0.5

    Accessible.name: text

    HandCursor {}

    indicator: Rectangle {
        x: control.mirrored ? control.width - width - control.rightPadding : control.leftPadding
        y: control.topPadding + 1
        width: 18
        height: 18
        radius: Theme.radiusS
        color: control.checked ? Theme.primary : Theme.surface
        border.width: control.checked ? 0 : 1.5
        border.color: control.hovered ? Theme.primary : Theme.textSoft

        Icon {
            anchors.centerIn: parent
            name: "check-bold"
            size: 12
            color: Theme.primaryInk
            visible: control.checked
        }
        FocusRing { control: control }
    }
    contentItem: AppText {
        text: control.text
        font.pixelSize: control.font.pixelSize
        leftPadding: control.text === "" ? 18 : control.mirrored ? 0 : 18 + control.spacing
        rightPadding: control.mirrored && control.text !== "" ? 18 + control.spacing : 0
    }
}
