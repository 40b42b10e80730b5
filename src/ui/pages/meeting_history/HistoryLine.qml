import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Something a session has left, with its buttons at the end.
Item {
    id: line

    required property string iconName
    required property string text
    property string facts
    property real indent: Theme.spaceXl
    default property alias buttons: end.data

    width: parent ? parent.width : 0
    height: Math.max(words.height + Theme.spaceM, 48)

    Icon {
        id: sign
        anchors.left: parent.left
        anchors.leftMargin: line.indent
        anchors.verticalCenter: parent.verticalCenter
        name: line.iconName
        color: Theme.textSoft
    }
    Column {
        id: words
        anchors.left: sign.right
        anchors.leftMargin: Theme.spaceM
        anchors.right: end.left
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter

        OutsideText {
            width: parent.width
            written: line.text
        }
        AppText {
            width: parent.width
            visible: text !== ""
            text: line.facts
            soft: true
            font.pixelSize: Theme.captionSize
        }
    }
    Row {
        id: end
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter
    }
}
