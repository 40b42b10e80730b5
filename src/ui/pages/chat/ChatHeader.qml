import QtQuick
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Item {
    id: header

    required property ChatPanelModel chat

    signal closeRequested()
    signal chosen()

    implicitHeight: 60

    AppIconButton {
        id: back
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter
        visible: header.chat.bookmarksOnly
        iconName: "arrow-left"
        tint: Theme.text
        text: Texts.commonBack
        onClicked: {
            header.chat.leaveBookmarks();
            header.chosen();
        }
    }
    Column {
        anchors.left: back.visible ? back.right : parent.left
        anchors.leftMargin: back.visible ? Theme.spaceXs : Theme.spaceL
        anchors.right: buttons.left
        anchors.verticalCenter: parent.verticalCenter

        AppText {
            width: parent.width
            text: header.chat.bookmarksOnly ? Texts.chat_bookmarks : Texts.room_displayTabChat
            font.weight: Font.Medium
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AppText {
            width: parent.width
            visible: !header.chat.bookmarksOnly
            text: Texts.chat_to + " " + header.chat.conversationName
            soft: true
            font.pixelSize: Theme.captionSize
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
    }
    Row {
        id: buttons
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter

        AnchoredMenuButton {
            iconName: "chat/more"
            tint: Theme.text
            text: Texts.room_more
            entries: () => header.chat.menu()
            onSelected: value => {
                header.chat.choose(value);
                header.chosen();
            }
        }
        AppIconButton {
            iconName: "x"
            tint: Theme.text
            text: Texts.commonClose
            onClicked: header.closeRequested()
        }
    }
    AppDivider {
        width: parent.width
        anchors.bottom: parent.bottom
        visible: header.chat.bookmarksOnly
    }
}
