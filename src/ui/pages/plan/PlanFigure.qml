import QtQuick
import Palvora.Theme
import Palvora.Widgets

// One number to know of a plan.
Item {
    id: line

    required property var modelData

    width: parent ? parent.width : 0
    height: Math.max(sign.height, label.height)
    Accessible.role: Accessible.StaticText
    Accessible.name: modelData.label + ": " + modelData.value

    Icon {
        id: sign
        anchors.left: parent.left
        anchors.verticalCenter: parent.verticalCenter
        name: line.modelData.icon
        size: 18
        color: Theme.textSoft
    }
    AppText {
        id: label
        anchors.left: sign.right
        anchors.leftMargin: Theme.spaceS
        anchors.right: value.left
        anchors.rightMargin: Theme.spaceS
        text: line.modelData.label
        soft: true
    }
    AppText {
        id: value
        anchors.right: parent.right
        anchors.verticalCenter: parent.verticalCenter
        text: line.modelData.value
        font.weight: Font.DemiBold
    }
}
