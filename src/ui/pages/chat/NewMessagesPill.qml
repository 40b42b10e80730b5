import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Pressable {
    id: pill

    text: Texts.chat_newMessages
    radius: height / 2
    implicitWidth: row.implicitWidth + 28
    implicitHeight: 32

    contentItem: Item {
        Row {
            id: row
            anchors.centerIn: parent
            spacing: Theme.spaceSign

            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: "arrow-down"
                size: 14
                color: Theme.primaryInk
            }
            AppText {
                text: pill.text
                color: Theme.primaryInk
                font.pixelSize: Theme.smallSize
                font.weight: Font.DemiBold
            }
        }
    }
    background: Rectangle {
        radius: pill.radius
        color: pill.hovered ? Theme.primaryHover : Theme.primary
    }
}
