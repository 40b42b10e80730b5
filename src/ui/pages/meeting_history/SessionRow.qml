import QtQuick
import Palvora.Pages.MeetingHistory
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// One session; pressed, it shows what it has left.
Column {
    id: session

    required property var model
    required property PastSessionsModel history
    property bool isHost: false
    property bool opened: false
    // A line of a table.
    property bool tabular: false

    Loader {
        width: parent.width
        sourceComponent: session.tabular ? line : tile
    }
    Component {
        id: line
        SessionLine {
            held: session.model
            opened: session.opened
            Accessible.checkable: true
            Accessible.checked: opened
            onClicked: session.opened = !session.opened
        }
    }
    Component {
        id: tile
        SessionTile {
            held: session.model
            opened: session.opened
            Accessible.checkable: true
            Accessible.checked: opened
            onClicked: session.opened = !session.opened
        }
    }
    Loader {
        width: parent.width
        active: session.opened
        visible: active
        sourceComponent: Column {
            bottomPadding: Theme.spaceS

            AppText {
                width: parent.width
                leftPadding: Theme.spaceXl
                rightPadding: Theme.spaceXl
                bottomPadding: Theme.spaceS
                visible: session.model.recordings.length === 0
                text: Texts.meeting_sessionNoRecordings
                soft: true
                font.pixelSize: Theme.smallSize
            }
            Repeater {
                model: session.model.recordings
                RecordingLine { history: session.history }
            }
            HistoryLine {
                visible: session.model.hasChat
                iconName: "chat-circle-dots"
                text: Texts.meeting_sessionChat + (session.model.hasSession ? " · " + session.model.messages : "")

                AppIconButton {
                    anchors.verticalCenter: parent.verticalCenter
                    visible: session.isHost
                    iconName: "download-simple"
                    text: Texts.common_export
                    onClicked: session.history.exportChat(session.model.position)
                }
                AppButton {
                    kind: AppButton.Text
                    text: Texts.meeting_showDetails
                    onClicked: session.history.openChat(session.model.position)
                }
            }
            HistoryLine {
                visible: session.isHost
                iconName: "users-three"
                text: Texts.pmi_participantReport

                AppButton {
                    kind: AppButton.Text
                    text: Texts.meeting_showDetails
                    onClicked: session.history.openReport(session.model.position)
                }
            }
            Repeater {
                model: session.model.boards
                BoardLine { history: session.history }
            }
        }
    }
}
