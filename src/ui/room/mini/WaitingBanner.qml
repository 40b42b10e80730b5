import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Somebody stands at the door. A press beside the button leads to the whole list.
Pressable {
    id: banner

    signal admitClicked()

    height: visible ? Math.max(label.height, admit.height) + 12 : 0
    visible: text !== ""
    radius: 0
    ringGap: -3

    background: Rectangle {
        color: AppColors.primary
    }
    contentItem: Item {
        Icon {
            id: sign
            anchors.left: parent.left
            anchors.leftMargin: 10
            anchors.verticalCenter: parent.verticalCenter
            name: "user-plus"
            size: 16
            color: Theme.colorInk
        }
        AppText {
            id: label
            anchors.left: sign.right
            anchors.leftMargin: Theme.spaceS
            anchors.right: admit.left
            anchors.rightMargin: Theme.spaceSign
            anchors.verticalCenter: parent.verticalCenter
            text: banner.text
            color: Theme.colorInk
            font.pixelSize: Theme.captionSize
            font.weight: Font.Medium
            maximumLineCount: 2
            elide: Text.ElideRight
        }
        Pressable {
            id: admit
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceSign
            anchors.verticalCenter: parent.verticalCenter
            width: word.implicitWidth + 24
            height: 28
            radius: 6
            ringGap: 1
            text: Texts.room_toastAdmit
            onClicked: banner.admitClicked()

            background: Rectangle {
                radius: 6
                color: Theme.colorInk
                PressTint { control: admit }
            }
            contentItem: AppText {
                id: word
                text: admit.text
                color: AppColors.primary
                font.pixelSize: Theme.captionSize
                font.weight: Font.DemiBold
                wrapMode: Text.NoWrap
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
            }
        }
    }
}
