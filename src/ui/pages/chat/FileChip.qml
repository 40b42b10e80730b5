import QtQuick
import Palvora.Pages.Chat
import Palvora.Theme
import Palvora.Widgets

// A file to open in the browser.
Pressable {
    id: chip

    required property var attachment
    required property string meetingId
    required property color ink
    required property color softInk
    required property color accent

    text: file.fileName
    radius: 10
    implicitHeight: 46
    padding: Theme.spaceS
    Accessible.description: file.sizeText
    onClicked: file.open()

    AttachmentModel {
        id: file
        meetingId: chip.meetingId
        attachment: chip.attachment
    }
    contentItem: Item {
        Icon {
            id: sign
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            name: file.iconName
            size: 26
            color: chip.accent
        }
        Column {
            anchors.left: sign.right
            anchors.leftMargin: Theme.spaceS
            anchors.right: arrow.left
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter

            AppText {
                width: parent.width
                text: file.fileName
                color: chip.ink
                font.pixelSize: Theme.smallSize
                font.weight: Font.DemiBold
                wrapMode: Text.NoWrap
                elide: Text.ElideMiddle
            }
            AppText {
                width: parent.width
                visible: text !== ""
                text: file.sizeText
                color: chip.softInk
                font.pixelSize: Theme.tinySize
            }
        }
        Icon {
            id: arrow
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            name: "download-simple"
            size: 18
            color: chip.softInk
        }
    }
    background: Rectangle {
        radius: chip.radius
        color: Qt.alpha(chip.accent, chip.hovered ? 0.2 : 0.14)
    }
}
