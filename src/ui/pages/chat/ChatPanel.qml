import QtQuick
import Palvora.Pages.Chat
import Palvora.RoomKit
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The chat of one meeting. It fills the place it is given: a column beside the stage or a whole
// window.
DockedPanelShell {
    id: panel

    required property string meetingId
    // The direct conversation to open, each time it is asked for; empty for the one of everybody.
    property var wish: ({ what: "" })

    signal closeRequested()

    Accessible.role: Accessible.Pane
    Accessible.name: Texts.room_displayTabChat
    onWishChanged: chat.peer = wish.what
    // Here it is the text that is undone, not the last drawing on the whiteboard.
    Keys.onShortcutOverride: event => event.accepted = event.matches(StandardKey.Undo)
    Keys.onPressed: event => event.accepted = composer.enabled && composer.receive(event)

    ChatPanelModel {
        id: chat
        meetingId: panel.meetingId
        peer: panel.wish.what
        inSight: sight.clear
        onEndWanted: messages.toEnd()
        onMessageCame: text => messages.Spoken.tell(text)
        onTabWanted: index => tabs.show(index)
    }

    Sight {
        id: sight
        anchors.fill: parent
    }
    Column {
        id: top
        width: parent.width

        ChatHeader {
            width: parent.width
            chat: chat
            onCloseRequested: panel.closeRequested()
            onChosen: composer.take()
        }
        ConversationTabs {
            id: tabs
            width: parent.width
            visible: !chat.bookmarksOnly
            chat: chat
            onChosen: composer.take()
        }
        OfflineLine {
            width: parent.width
            visible: chat.offline
        }
        PinnedBanner {
            width: parent.width
            visible: chat.pinned !== undefined
            pinned: chat.pinned ?? ({})
            canUnpin: chat.leads
            onUnpin: id => chat.unpin(id)
        }
    }
    MessageList {
        id: messages
        anchors.top: top.bottom
        anchors.bottom: bottom.top
        width: parent.width
        model: chat.messages
        meetingId: panel.meetingId
        myChatId: chat.myChatId
        menuFor: key => chat.messageMenu(key)
        readersFor: key => chat.readersOf(key)
        onChosen: (key, entry) => chat.act(key, entry)
        onAtEndChanged: chat.setAtEnd(atEnd)
        hasOlder: chat.hasOlder
        onOlderWanted: chat.loadOlder()
    }
    StateView {
        anchors.fill: messages
        clip: true
        visible: chat.emptyText !== ""
        title: chat.emptyText
        actionLabel: chat.loadFailed ? Texts.commonRetry : ""
        onAction: chat.reload()
        sign: Icon {
            name: chat.bookmarksOnly ? "bookmark-simple" : chat.loadFailed ? "cloud-slash" : "chats"
            size: 40
            color: Theme.textHint
        }
    }
    NewMessagesPill {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: messages.bottom
        anchors.bottomMargin: 10
        visible: chat.hasNewBelow
        onClicked: messages.toEnd()
    }
    Column {
        id: bottom
        width: parent.width
        anchors.bottom: parent.bottom

        // Above the field, which stays under the hand.
        AppText {
            id: note
            width: parent.width
            padding: Theme.spaceL
            visible: !chat.bookmarksOnly && text !== ""
            text: chat.blockedNote || chat.absentNote
            Spoken.news: chat.absentNote
            soft: true
            font.pixelSize: Theme.smallSize
            horizontalAlignment: Text.AlignHCenter
        }
        Composer {
            id: composer
            width: parent.width
            maximumHeight: bottom.parent.height - top.height - (note.visible ? note.height : 0)
            focus: true
            // Words that may not go out any more, as their reader has left, stay in sight.
            visible: !chat.bookmarksOnly && (chat.blockedNote === "" || hasText)
            enabled: visible  // what is only hidden still takes keys
            composer: chat.composer
            onSent: messages.toEnd()
        }
    }
    FileDrop {
        anchors.fill: parent
        enabled: composer.visible && chat.composer.about !== "edit"
        onDropped: files => chat.composer.drop(files)
    }
}
