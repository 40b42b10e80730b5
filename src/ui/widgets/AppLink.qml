import QtQuick
import QtQuick.Templates as T
import Palvora.Theme

// Text that acts like a link.
T.AbstractButton {
    id: control

    property ThemeColors colors: Theme

    implicitWidth: Math.ceil(contentItem.implicitWidth)
    implicitHeight: contentItem.implicitHeight
    font.pixelSize: Theme.bodySize
    font.weight: Font.Medium
    Accessible.role: Accessible.Link
    Accessible.name: text

    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()

    HoverHandler {
        cursorShape: control.enabled ? Qt.PointingHandCursor : Qt.ArrowCursor
    }

    contentItem: AppText {
        text: control.text
        font.pixelSize: control.font.pixelSize
        font.weight: control.font.weight
        font.underline: control.hovered
        color: control.colors.primary
        wrapMode: Text.NoWrap
        elide: Text.ElideRight
    }
    background: Rectangle {
        color: "transparent"
        radius: Theme.radiusS
        FocusRing { control: control; colors: control.colors }
    }
}
