import QtQuick
import Palvora.Frames
import Palvora.Pages.Reports
import Palvora.Texts
import Palvora.Widgets

PageFrame {
    id: page

    required property string meetingId
    property var sessionId
    property string reportTitle

    title: reportTitle || Texts.report_participantsTitle
    inDialog: true
    maximumWidth: 960
    scrolling: false
    tools: AppIconButton {
        iconName: "export"
        text: Texts.report_export
        enabled: !report.exporting && report.rows.count > 0
        onClicked: report.exportAll()
    }

    ParticipantReportModel {
        id: report
        meetingId: page.meetingId
        sessionId: page.sessionId
    }
    AppSwitchListTile {
        id: unique
        width: parent.width
        text: Texts.report_uniqueUsers
        value: report.unique
        onToggleRequested: value => report.unique = value
    }
    AppTable {
        id: table
        anchors.top: unique.bottom
        anchors.bottom: parent.bottom
        width: parent.width
        focus: true
        visible: report.rows.count > 0 && !report.failed && !report.loading
        model: report.rows
        columns: [
            TableColumn {
                title: Texts.report_colName
                role: "name"
                noteRole: "email"
                share: 1.6
                sortable: true
            },
            TableColumn {
                title: Texts.report_colJoinTime
                role: "joinDay"
                noteRole: "joinClock"
                sortable: true
                sortRole: "joinedAt"
            },
            TableColumn {
                title: Texts.report_colLeaveTime
                role: "leaveDay"
                noteRole: "leaveClock"
                sortable: true
                sortRole: "leftAt"
            },
            TableColumn {
                title: report.unique ? Texts.report_colTotalDurationMinutes : Texts.report_colDurationMinutes
                role: "minutes"
                share: 0.8
                sortable: true
            },
            TableColumn {
                title: Texts.report_colSessions
                role: "sessions"
                share: 0.6
                shown: report.unique
                sortable: true
            },
            TableColumn {
                title: Texts.report_colGuest
                role: "guest"
                share: 0.5
                sortable: true
            },
            TableColumn {
                title: Texts.report_colInWaitingRoom
                role: "waited"
                share: 0.7
                shown: !report.unique
                sortable: true
            }
        ]
    }
    ListStates {
        anchors.fill: table
        visible: !table.visible
        list: report
        failedTitle: Texts.report_loadFailed
        emptyIcon: "users"
        emptyTitle: Texts.report_noParticipants
    }
}
