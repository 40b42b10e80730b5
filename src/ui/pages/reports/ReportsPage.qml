import QtQuick
import Palvora.Frames
import Palvora.Pages.Reports
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

PlainPage {
    id: page

    title: Texts.report_title

    readonly property real margin: Theme.wide ? Theme.spaceXxl : Theme.spaceL

    ReportsModel { id: reports }

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }
    PageHeading {
        id: heading
        x: page.margin
        y: Theme.spaceXl
        width: parent.width - 2 * x
        title: page.title

        AppButton {
            compact: true
            kind: AppButton.Neutral
            iconName: "export"
            text: Texts.report_export
            busy: reports.exporting
            enabled: reports.rows.count > 0
            onClicked: reports.exportAll()
        }
    }
    Flow {
        id: filters
        anchors.top: heading.bottom
        anchors.topMargin: Theme.spaceL
        x: page.margin
        width: parent.width - 2 * x
        spacing: Theme.spaceS

        BoxedTextField {
            id: search
            width: 220
            iconName: "magnifying-glass"
            clearable: true
            placeholderText: Texts.report_searchById
            onTextChanged: {
                reports.meetingId = text;
                if (text === "")
                    reports.apply();
            }
            onAccepted: reports.apply()
        }
        DateRangeFilter {
            title: Texts.report_dateRange
            range: reports.range
            past: true
            onRangeChosen: range => reports.range = range
        }
        AppButton {
            compact: true
            height: search.height
            text: Texts.report_search
            onClicked: reports.apply()
        }
    }
    PagedTable {
        anchors.top: filters.bottom
        anchors.topMargin: Theme.spaceL
        anchors.bottom: parent.bottom
        anchors.bottomMargin: page.margin
        x: page.margin
        width: parent.width - 2 * x
        focus: true
        interactive: true
        list: reports
        failedTitle: Texts.report_loadFailed
        emptyIcon: "chart-bar"
        emptyTitle: Texts.report_empty
        rangeText: (first, last, total) => Texts.report_showingRange(first, last, total)
        onChosen: row => reports.openParticipants(row.index)
        columns: [
            TableColumn {
                title: Texts.report_colTopic
                role: "topic"
                share: 1.2
            },
            TableColumn {
                title: Texts.report_colId
                role: "meetingId"
                // People search by it, so it is whole, also that of a personal room.
                fixedWidth: 148
            },
            TableColumn {
                title: Texts.report_colHost
                role: "host"
                noteRole: "hostEmail"
                share: 1.35
            },
            TableColumn {
                title: Texts.report_colStartTime
                role: "startDay"
                noteRole: "startClock"
                share: 1.05
            },
            TableColumn {
                title: Texts.report_colEndTime
                role: "endDay"
                noteRole: "endClock"
                share: 1.05
            },
            TableColumn {
                title: Texts.meeting_participantsSection
                role: "participants"
                share: 0.6
                minimumWidth: 64
            },
            TableColumn {
                title: Texts.report_colDurationMinutes
                role: "minutes"
                share: 0.7
                minimumWidth: 64
            },
            TableColumn {
                title: Texts.report_colTotalParticipantMinutes
                role: "allMinutes"
                share: 1.1
            }
        ]
    }
}
