import QtQuick
import Palvora.Pages.Meetings
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What the open list is narrowed to, and a button that reads it again.
Flow {
    id: filters

    required property MeetingsModel meetings
    readonly property bool past: meetings.tab === MeetingsModel.Previous

    spacing: Theme.spaceS

    DateRangeFilter {
        id: days
        range: filters.meetings.range
        past: filters.past
        onRangeChosen: range => filters.meetings.setRange(range)
    }
    FilterButton {
        text: filters.meetings.role === MeetingsModel.Host ? Texts.report_colHost
            : filters.meetings.role === MeetingsModel.Participant ? Texts.room_participant : Texts.meetings_myRole
        active: filters.meetings.role !== MeetingsModel.Any
        value: filters.meetings.role
        entries: [
            { value: MeetingsModel.Any, text: Texts.commonAll },
            { value: MeetingsModel.Host, text: Texts.report_colHost },
            { value: MeetingsModel.Participant, text: Texts.room_participant }
        ]
        onSelected: value => filters.meetings.role = value
    }
    AppChip {
        visible: filters.past
        several: true
        text: Texts.home_recording
        chosen: filters.meetings.withRecording
        onClicked: filters.meetings.withRecording = !chosen
    }
    AppChip {
        visible: filters.past
        several: true
        text: Texts.meetings_transcript
        chosen: filters.meetings.withTranscript
        onClicked: filters.meetings.withTranscript = !chosen
    }
    AppButton {
        compact: true
        height: days.height
        iconName: "magnifying-glass"
        text: Texts.meetings_search
        onClicked: filters.meetings.reload()
    }
}
