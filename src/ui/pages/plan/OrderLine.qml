import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A line of the bill; the total is the loud one.
Item {
    id: line

    required property var modelData

    width: parent ? parent.width : 0
    height: Math.max(names.height, value.height) + (modelData.total ? Theme.spaceM : 0)
    Accessible.role: Accessible.StaticText
    Accessible.name: modelData.label + ": " + modelData.value
    Accessible.description: modelData.note

    AppDivider {
        width: parent.width
        visible: line.modelData.total
    }
    Column {
        id: names
        anchors.left: parent.left
        anchors.right: value.left
        anchors.rightMargin: Theme.spaceM
        anchors.bottom: parent.bottom

        AppText {
            width: parent.width
            text: line.modelData.label
            soft: !line.modelData.total
            font.weight: line.modelData.total ? Font.DemiBold : Font.Normal
        }
        AppText {
            width: parent.width
            text: line.modelData.note
            visible: text !== ""
            soft: true
            font.pixelSize: Theme.captionSize
        }
    }
    AppText {
        id: value
        anchors.right: parent.right
        anchors.top: names.top
        text: line.modelData.value
        font.pixelSize: line.modelData.total ? Theme.labelSize : Theme.bodySize
        font.weight: line.modelData.total ? Font.Bold : Font.Medium
        wrapMode: Text.NoWrap
    }
}
