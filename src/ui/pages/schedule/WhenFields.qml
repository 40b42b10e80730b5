import QtQuick
import Palvora.Pages.Schedule
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The day, the time and the length, and the clocks they are read by.
Column {
    id: fields

    required property CreateMeetingModel form

    readonly property bool oneLine: width >= 480
    readonly property real gap: Theme.spaceL

    spacing: Theme.spaceL

    Flow {
        width: parent.width
        spacing: fields.gap

        Column {
            width: fields.oneLine ? parent.width - 160 - fields.gap : parent.width

            FieldLabel {
                width: parent.width
                text: Texts.meeting_startDateTime
            }
            Row {
                width: parent.width
                spacing: Theme.spaceS

                AppDateField {
                    id: day
                    name: Texts.meeting_startDateTime
                    description: fields.form.when.error
                    width: parent.width - time.width - parent.spacing
                    day: fields.form.day
                    onPicked: day => fields.form.day = day
                }
                AppTimeField {
                    id: time
                    name: Texts.meeting_startDateTime
                    description: fields.form.when.error
                    width: 132
                    minutes: fields.form.clock
                    onPicked: minutes => fields.form.clock = minutes
                }
            }
            FieldNote {
                width: parent.width
                error: fields.form.when.error
            }
        }
        AppDurationField {
            id: length
            width: fields.oneLine ? 160 : parent.width
            label: Texts.meeting_duration
            minutes: fields.form.minutes
            longest: fields.form.longest
            errorText: fields.form.length.error
            onPicked: minutes => fields.form.minutes = minutes
        }
    }
    AppSearchSelect {
        width: parent.width
        label: Texts.meeting_timeZone
        options: fields.form.zones
        value: fields.form.zone
        onPicked: value => fields.form.zone = value
    }

    Connections {
        target: fields.form.when
        function onFocusWanted() {
            day.box.forceActiveFocus(Qt.TabFocusReason);
        }
    }
    Connections {
        target: fields.form.length
        function onFocusWanted() {
            length.box.forceActiveFocus(Qt.TabFocusReason);
        }
    }
}
