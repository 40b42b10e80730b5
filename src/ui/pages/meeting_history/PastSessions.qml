import QtQuick
import Palvora.Pages.MeetingHistory
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What a meeting has left, session by session; nothing where there is nothing.
Column {
    id: view

    required property string meetingId
    property bool isHost: false

    readonly property int most: 5
    property bool all: false
    // Whether there is room for a table.
    readonly property bool tabular: width >= 560

    spacing: Theme.spaceL
    visible: height > 0

    PastSessionsModel {
        id: history
        meetingId: view.meetingId
        onBoardShown: (picture, key) => viewer.show(picture, key)
    }
    BoardViewer {
        id: viewer
        onDownloadWanted: key => history.download(key)
    }
    SectionCard {
        visible: history.sessions.count > 0 || history.failed

        HistoryHeading {
            text: history.sessions.count > 1 ? Texts.meeting_pastSessions : Texts.meeting_sessionSingle
            onRefreshed: history.reload()
        }
        RetryLine {
            visible: history.failed
            text: Texts.recentFailedToLoad
            onRetried: history.reload()
        }
        Item {
            width: parent.width
            height: 40
            visible: view.tabular && history.sessions.count > 0

            SessionCells {
                anchors.left: parent.left
                anchors.leftMargin: Theme.spaceL
                anchors.right: parent.right
                // The rows have an arrow at their end.
                anchors.rightMargin: Theme.spaceL + 16 + Theme.spaceS
                anchors.verticalCenter: parent.verticalCenter
                head: true
                columns: [Texts.meeting_sessionSingle, Texts.home_dateAndTime, Texts.meeting_duration,
                          Texts.meeting_participantsSection].map(text => ({ text: text }))
            }
        }
        Repeater {
            model: history.sessions
            Loader {
                id: place

                required property int index
                required property var model

                width: parent ? parent.width : 0
                active: view.all || index < view.most
                visible: active
                sourceComponent: SessionRow {
                    model: place.model
                    history: view.kept
                    isHost: view.isHost
                    tabular: view.tabular
                    opened: view.kept.sessions.count === 1
                }
            }
        }
        Item {
            width: parent.width
            height: 44
            visible: !view.all && history.sessions.count > view.most

            AppButton {
                anchors.centerIn: parent
                kind: AppButton.Text
                text: Texts.home_viewAll
                onClicked: view.all = true
            }
        }
    }
    SectionCard {
        visible: history.boards.length > 0 || history.boardsFailed

        HistoryHeading {
            text: Texts.meeting_whiteboards
            onRefreshed: history.reloadBoards()
        }
        RetryLine {
            visible: history.boardsFailed
            text: Texts.meeting_whiteboardsLoadFailed
            onRetried: history.reloadBoards()
        }
        Repeater {
            model: history.boards
            BoardLine {
                history: view.kept
                indent: Theme.spaceL
            }
        }
    }
    readonly property PastSessionsModel kept: history
}
