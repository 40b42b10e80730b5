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

    AppListRow {
        width: parent.width
        text: session.model.title
        subtitle: [session.model.state, session.model.duration, people].filter(part => part && part !== "—").join(" • ")
        readonly property string people: !Theme.wide && session.model.attendees > 0 ? Texts.meetings_participantsCount(session.model.attendees).replace(/ /g, "\u00a0") : ""
        Accessible.role: Accessible.Button
        Accessible.checkable: true
        Accessible.checked: session.opened
        onClicked: session.opened = !session.opened

        leading: Icon {
            name: session.model.live ? "record-fill" : "calendar-blank"
            color: session.model.live ? Theme.error : Theme.textSoft
        }
        trailing: Row {
            spacing: Theme.spaceM

            component Count: Row {
                property alias iconName: sign.name
                property alias count: number.text

                anchors.verticalCenter: parent.verticalCenter
                spacing: Theme.spaceXs
                visible: count !== "0"

                Icon {
                    id: sign
                    anchors.verticalCenter: parent.verticalCenter
                    size: 16
                    color: Theme.textSoft
                }
                AppText {
                    id: number
                    soft: true
                    font.pixelSize: Theme.smallSize
                }
            }
            Count { iconName: "video-camera"; count: session.model.recordings.length }
            Count { iconName: "chat-circle-dots"; count: session.model.messages }
            Count {
                iconName: "users"
                count: session.model.attendees
                // A narrow row has its words for it.
                visible: Theme.wide && count !== "0"
            }
            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: session.opened ? "caret-up" : "caret-down"
                size: 16
                color: Theme.textSoft
            }
        }
    }
    Loader {
        width: parent.width
        active: session.opened
        visible: active
        sourceComponent: Column {
            bottomPadding: Theme.spaceS

            AppText {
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
