import QtQuick
import Palvora.Theme
import Palvora.Widgets

Pressable {
    id: tab

    required property string chatId
    required property string name
    required property string label
    required property string initials
    required property int unread
    property bool selected: false

    text: name
    height: 34
    radius: 17
    ringGap: 0
    implicitWidth: row.implicitWidth + 20
    Accessible.role: Accessible.PageTab
    Accessible.selected: selected
    Accessible.description: unread > 0 ? String(unread) : ""

    contentItem: Item {
        Row {
            id: row
            anchors.centerIn: parent
            spacing: Theme.spaceSign

            PersonMark {
                anchors.verticalCenter: parent.verticalCenter
                size: 20
                radius: 10
                color: tab.selected ? Qt.alpha(Theme.primaryInk, 0.16) : Theme.field
                initials: tab.initials
                iconName: tab.chatId === "" ? "chat/group" : ""
            }
            AppText {
                anchors.verticalCenter: parent.verticalCenter
                text: tab.label
                color: tab.selected ? Theme.primaryInk : Theme.text
                font.pixelSize: Theme.smallSize
                font.weight: tab.selected ? Font.DemiBold : Font.Normal
                wrapMode: Text.NoWrap
            }
            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                visible: tab.unread > 0 && !tab.selected
                width: Math.max(18, count.implicitWidth + 10)
                height: 18
                radius: 9
                color: Theme.error

                AppText {
                    id: count
                    anchors.centerIn: parent
                    text: tab.unread > 99 ? "99+" : tab.unread
                    color: Theme.colorInk
                    font.pixelSize: Theme.tinySize
                    font.weight: Font.DemiBold
                }
            }
        }
    }
    background: Rectangle {
        radius: tab.radius
        color: tab.selected ? Theme.primary : tab.hovered ? Theme.field : Theme.surface
    }
}
