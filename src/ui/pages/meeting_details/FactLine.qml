import QtQuick
import Palvora.Pages.MeetingDetails
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// One thing to know of a meeting; what others need has a button that copies it.
Item {
    id: line

    required property var modelData
    required property MeetingDetailsModel details

    width: parent ? parent.width : 0
    height: Math.max(words.height, 36) + 2 * Theme.spaceS

    Icon {
        id: sign
        x: Texts.rightToLeft ? parent.width - width - Theme.spaceL : Theme.spaceL
        anchors.verticalCenter: parent.verticalCenter
        name: line.modelData.icon
        color: line.modelData.on ? Theme.primary : Theme.textSoft
    }
    Column {
        id: words
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceL + sign.width + Theme.spaceM
        anchors.right: copy.left
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter
        spacing: Theme.spaceXxs

        AppText {
            width: parent.width
            text: line.modelData.label
            soft: true
            font.pixelSize: Theme.captionSize
        }
        AppText {
            width: parent.width
            text: line.modelData.value
            color: line.modelData.on ? Theme.primary : Theme.text
            font.weight: Font.Medium
            wrapMode: Text.Wrap
        }
    }
    AppIconButton {
        id: copy
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter
        visible: line.modelData.copied !== undefined
        width: visible ? implicitWidth : Theme.spaceS
        iconName: "copy"
        text: Texts.chat_copy
        onClicked: line.details.copy(line.modelData.value, line.modelData.copied)
    }
}
