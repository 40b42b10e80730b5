import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A caption and what belongs to it: beside it, or below where there is little room.
Item {
    id: fact

    required property string label
    default property alias content: lines.data

    readonly property bool beside: width > 480
    readonly property real captionWidth: 180

    width: parent ? parent.width : 0
    height: (beside ? Math.max(caption.height, lines.height) : caption.height + Theme.spaceXs + lines.height) + 2 * Theme.spaceM

    AppText {
        id: caption
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceL
        y: Theme.spaceM
        width: fact.beside ? fact.captionWidth : parent.width - 2 * Theme.spaceL
        text: fact.label
        soft: true
    }
    Column {
        id: lines
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceL + (fact.beside ? fact.captionWidth + Theme.spaceL : 0)
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceL
        y: fact.beside ? Theme.spaceM : caption.y + caption.height + Theme.spaceXs
        spacing: Theme.spaceS
    }
}
