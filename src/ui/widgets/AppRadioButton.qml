import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

T.RadioButton {
    id: control

    implicitWidth: Math.ceil(contentItem.implicitWidth) + leftPadding + rightPadding
    implicitHeight: Math.max(20, contentItem.implicitHeight) + topPadding + bottomPadding
    padding: Theme.spaceXs
    spacing: 10
    font.pixelSize: Theme.bodySize
    opacity: enabled ? 1 : 0.5

    Accessible.name: text

    HandCursor {}

    indicator: RadioDot {
        x: control.mirrored ? control.width - width - control.rightPadding : control.leftPadding
        y: control.topPadding + 1
        ticked: control.checked
        hovered: control.hovered

        FocusRing { control: control }
    }
    contentItem: AppText {
        text: control.text
        font.pixelSize: control.font.pixelSize
        leftPadding: control.mirrored ? 0 : 18 + control.spacing
        rightPadding: control.mirrored ? 18 + control.spacing : 0
    }
}
