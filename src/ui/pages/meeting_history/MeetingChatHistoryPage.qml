import QtQuick
import Palvora.Frames
import Palvora.Pages.Chat
import Palvora.Pages.MeetingHistory
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

PageFrame {
    id: page

    required property string meetingId
    property string heading
    property var sessionId
    property var breakoutRoomId

    title: heading.trim() || Texts.chat_historyTitle
    home: "/home"
    scrolling: false
    maximumWidth: 560
    list: history
    failure: history.failed ? Texts.recentFailedToLoad : ""
    emptyIcon: "chat-circle"
    emptyTitle: Texts.chat_noMessages
    tools: AppIconButton {
        iconName: "download-simple"
        text: Texts.common_export
        enabled: !history.exporting
        onClicked: history.exportChat()
    }

    ChatHistoryModel {
        id: history
        meetingId: page.meetingId
        title: page.heading
        sessionId: page.sessionId
        breakoutRoomId: page.breakoutRoomId
    }
    MessageList {
        anchors.fill: parent
        anchors.bottomMargin: note.height
        focus: true
        model: history.rows
        meetingId: page.meetingId
        myChatId: history.myChatId
        menuFor: key => history.textOf(key) === "" ? [] : [{ value: "copy", text: Texts.chat_copy, icon: "copy" }]
        onChosen: key => history.copy(key)
    }
    Item {
        id: note
        anchors.bottom: parent.bottom
        width: parent.width
        height: words.height + 2 * Theme.spaceL

        AppDivider { width: parent.width }
        Row {
            id: words
            anchors.centerIn: parent
            spacing: Theme.spaceS

            Icon {
                id: lock
                anchors.verticalCenter: parent.verticalCenter
                name: "lock"
                size: 16
                color: Theme.textSoft
            }
            AppText {
                width: Math.min(implicitWidth, page.width - 2 * Theme.spaceL - lock.width - parent.spacing)
                text: Texts.chat_readOnlyEnded
                soft: true
                font.pixelSize: Theme.smallSize
            }
        }
    }
}
