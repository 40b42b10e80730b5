import QtQuick
import Palvora.Theme

// Text that acts like a link.
Pressable {
    id: control

    radius: Theme.radiusS
    implicitWidth: Math.ceil(contentItem.implicitWidth)
    implicitHeight: contentItem.implicitHeight
    font.pixelSize: Theme.bodySize
    font.weight: Font.Medium
    opacity: enabled ? 1 : 0.6
    Accessible.role: Accessible.Link

    contentItem: AppText {
        text: control.text
        font.pixelSize: control.font.pixelSize
        font.weight: control.font.weight
        font.underline: control.hovered
        color: Theme.primary
        wrapMode: Text.NoWrap
        elide: Text.ElideRight
    }
}
