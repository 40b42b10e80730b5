import QtQuick
import Palvora.Theme
import Palvora.Widgets

// The message that is answered.
Rectangle {
    id: block

    required property real maximumWidth
    // {sender, line, deleted}
    required property var quote
    required property color ink
    required property color softInk
    required property color accent

    width: Math.min(maximumWidth, Math.ceil(Math.max(sender.implicitWidth, line.implicitWidth)) + 21)
    height: column.height + 12
    radius: 6
    color: Qt.alpha(accent, 0.12)

    Rectangle {
        anchors.left: parent.left
        width: 3
        height: parent.height
        radius: 1.5
        color: block.accent
    }
    Column {
        id: column
        anchors.left: parent.left
        anchors.leftMargin: 11
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter

        AppText {
            id: sender
            width: parent.width
            text: block.quote.sender
            color: block.accent
            font.pixelSize: Theme.captionSize
            font.weight: Font.DemiBold
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
        AppText {
            id: line
            width: parent.width
            text: block.quote.line
            color: block.softInk
            font.pixelSize: Theme.captionSize
            font.italic: block.quote.deleted
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
    }
}
