import QtQuick
import Palvora.Theme

// One of several things to know, behind its point.
Item {
    required property string modelData

    width: parent ? parent.width : 0
    height: line.height

    Rectangle {
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceXs
        y: 8
        width: 5
        height: 5
        radius: 2.5
        color: Theme.textHint
    }
    AppText {
        id: line
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceLl
        anchors.right: parent.right
        text: parent.modelData
        soft: true
        lineHeight: 1.35
    }
}
