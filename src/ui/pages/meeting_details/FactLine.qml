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
    // In narrow columns: each text in one line.
    property bool dense: false

    width: parent ? parent.width : 0
    height: Math.max(words.height, 36) + 2 * Theme.spaceS

    Icon {
        id: sign
        x: Texts.rightToLeft ? parent.width - width - Theme.spaceL : Theme.spaceL
        anchors.verticalCenter: parent.verticalCenter
        name: line.modelData.icon
        color: (line.modelData.on ?? line.dense) ? Theme.primary : Theme.textSoft
    }
    Column {
        id: words
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceL + sign.width + Theme.spaceM
        anchors.right: end.left
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter
        spacing: Theme.spaceXxs

        AppText {
            width: parent.width
            text: line.modelData.label
            soft: true
            font.pixelSize: Theme.captionSize
            maximumLineCount: value.maximumLineCount
            elide: Text.ElideRight
        }
        AppText {
            id: value
            width: parent.width
            // The mark keeps numbers and links from left to right.
            text: (line.modelData.plain ? "\u200E" : "") + (line.modelData.value ?? "").trim()
            color: line.modelData.on ? Theme.primary : Theme.text
            font.weight: Font.Medium
            wrapMode: Text.Wrap
            maximumLineCount: line.dense ? 1 : 20
            elide: Text.ElideRight
        }
    }
    Row {
        id: end
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter

        AppIconButton {
            visible: line.modelData.copied !== undefined
            iconName: "copy"
            text: Texts.chat_copy
            onClicked: line.details.copy(line.modelData.value, line.modelData.copied)
        }
        AppIconButton {
            visible: line.modelData.renewable === true
            iconName: "arrows-clockwise"
            text: Texts.meeting_newPin
            onClicked: line.details.renewPhonePin()
        }
    }
}
