import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

T.RadioButton {
    id: control

    property ThemeColors colors: Theme

    implicitWidth: Math.ceil(contentItem.implicitWidth) + leftPadding + rightPadding
    implicitHeight: Math.max(20, contentItem.implicitHeight) + topPadding + bottomPadding
    padding: 4
    spacing: 10
    font.pixelSize: Theme.bodySize
    opacity: enabled ? 1 : 0.5

    Accessible.name: text

    HoverHandler {
        cursorShape: Qt.PointingHandCursor
    }

    indicator: Rectangle {
        x: control.mirrored ? control.width - width - control.rightPadding : control.leftPadding
        y: control.topPadding + 1
        width: 18
        height: 18
        radius: 9
        color: control.colors.surface
        border.width: control.checked ? 5.5 : 1.5
        border.color: control.checked || control.hovered ? control.colors.primary : control.colors.borderStrong

        FocusRing { control: control; colors: control.colors }
    }
    contentItem: AppText {
        text: control.text
        font.pixelSize: control.font.pixelSize
        colors: control.colors
        leftPadding: control.mirrored ? 0 : 18 + control.spacing
        rightPadding: control.mirrored ? 18 + control.spacing : 0
    }
}
