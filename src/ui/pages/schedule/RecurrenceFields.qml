import QtQuick
import Palvora.Forms
import Palvora.Pages.Schedule
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Whether, how often and how long a meeting repeats.
Column {
    id: fields

    required property CreateMeetingModel form
    property bool brief: false

    readonly property var series: form.recurrence
    readonly property real captionWidth: width >= 480 ? 150 : 0
    readonly property real room: width - (captionWidth > 0 ? captionWidth + Theme.spaceXl : 0)

    readonly property var weekdays: Texts.language && form.weekdays()

    spacing: Theme.spaceM
    visible: !form.editing || series.on

    component Line: FormRow {
        width: fields.width
        verticalPadding: 0
        captionWidth: fields.captionWidth
        above: fields.captionWidth === 0
    }
    component Word: AppText {
        height: Theme.controlHeight
        wrapMode: Text.NoWrap
    }

    AppCheckBox {
        width: parent.width
        visible: !fields.form.editing
        horizontalPadding: 0
        text: Texts.meeting_recurringMeeting
        checked: fields.series.on
        onClicked: fields.form.recurrence.on = checked
    }
    Line {
        visible: fields.series.on
        text: Texts.meeting_recurrence
        named: true

        InlineSelect {
            id: unit
            least: 200
            name: Texts.meeting_recurrence
            enabled: !fields.brief || !fields.form.editing
            value: fields.series.unit
            options: [
                { value: "DAY", text: Texts.meeting_repeatDaily },
                { value: "WEEK", text: Texts.meeting_repeatWeekly },
                { value: "MONTH", text: Texts.meeting_repeatMonthly },
                { value: "NOFIXED", text: Texts.meeting_recurrenceNoFixedTime }
            ]
            onChosen: unit => fields.form.recurrence.unit = unit
        }
    }
    // Up here, as it may be about any of the lines below.
    FieldNote {
        x: Texts.rightToLeft ? 0 : parent.width - width
        width: fields.room
        topPadding: 0
        error: fields.form.series.error
    }
    Line {
        visible: fields.series.on && fields.series.hasTimes
        text: Texts.meeting_repeatEvery
        named: true

        Row {
            spacing: Theme.spaceM
            InlineSelect {
                name: Texts.meeting_repeatEvery
                value: fields.series.interval
                options: numbers(30)
                onChosen: number => fields.form.recurrence.interval = number
            }
            Word {
                readonly property int count: fields.series.interval
                text: fields.series.unit === "WEEK" ? Texts.meeting_repeatUnitWeeks(count)
                    : fields.series.unit === "MONTH" ? Texts.meeting_repeatUnitMonths(count)
                    : Texts.meeting_repeatUnitDays(count)
            }
        }
    }
    Line {
        visible: fields.series.on && fields.series.unit === "WEEK"
        text: Texts.meeting_occursOn

        Flow {
            width: fields.room
            spacing: Theme.spaceSign

            Repeater {
                model: fields.weekdays
                AppChip {
                    required property var modelData
                    width: 38
                    horizontalPadding: 0
                    several: true
                    iconName: ""
                    text: modelData.brief
                    Accessible.name: modelData.text
                    chosen: fields.series.weekDays.includes(modelData.value)
                    onClicked: fields.form.toggleDay(modelData.value)
                }
            }
        }
    }
    Line {
        visible: fields.series.on && fields.series.unit === "MONTH"
        text: Texts.meeting_occursOn
        tall: true

        Column {
            width: fields.room
            enabled: !fields.form.editing
            opacity: enabled ? 1 : 0.6
            spacing: Theme.spaceS

            ChoiceLine {
                width: parent.width
                text: Texts.meeting_monthlyDayPrefix
                chosen: !fields.series.byWeekday
                onPicked: fields.form.recurrence.byWeekday = false

                InlineSelect {
                    enabled: parent.chosen
                    name: Texts.meeting_monthlyDayPrefix
                    value: fields.series.monthDay
                    options: numbers(31)
                    onChosen: day => fields.form.recurrence.monthDay = day
                }
                Word { text: Texts.meeting_ofTheMonth }
            }
            ChoiceLine {
                width: parent.width
                name: Texts.meeting_occursOn
                chosen: fields.series.byWeekday
                onPicked: fields.form.recurrence.byWeekday = true

                InlineSelect {
                    least: 116
                    enabled: parent.chosen
                    name: Texts.meeting_occursOn
                    value: fields.series.nth
                    options: [
                        { value: 1, text: Texts.meeting_nthFirst },
                        { value: 2, text: Texts.meeting_nthSecond },
                        { value: 3, text: Texts.meeting_nthThird },
                        { value: 4, text: Texts.meeting_nthFourth },
                        { value: -1, text: Texts.meeting_nthLast }
                    ]
                    onChosen: nth => fields.form.recurrence.nth = nth
                }
                InlineSelect {
                    least: 140
                    enabled: parent.chosen
                    name: Texts.meeting_occursOn
                    value: fields.series.nthWeekday
                    // The week of a list begins with Monday.
                    options: [...fields.weekdays.slice(1), fields.weekdays[0]]
                    onChosen: day => fields.form.recurrence.nthWeekday = day
                }
                Word { text: Texts.meeting_ofTheMonth }
            }
        }
    }
    Line {
        visible: fields.series.on && fields.series.hasTimes
        text: Texts.meeting_endDate
        tall: true

        Column {
            width: fields.room
            spacing: Theme.spaceS

            ChoiceLine {
                width: parent.width
                text: Texts.meeting_endNoEnd
                chosen: fields.series.end === RecurrenceEnd.Never
                onPicked: fields.form.recurrence.end = RecurrenceEnd.Never
            }
            ChoiceLine {
                width: parent.width
                text: Texts.meeting_endBy
                chosen: fields.series.end === RecurrenceEnd.ByDate
                onPicked: fields.form.recurrence.end = RecurrenceEnd.ByDate

                AppDateField {
                    name: Texts.meeting_endBy
                    width: 200
                    enabled: parent.chosen
                    day: fields.series.endDate
                    firstDate: fields.form.day
                    onPicked: day => fields.form.recurrence.endDate = day
                }
            }
            ChoiceLine {
                width: parent.width
                text: Texts.meeting_endAfter
                chosen: fields.series.end === RecurrenceEnd.AfterOccurrences
                onPicked: fields.form.recurrence.end = RecurrenceEnd.AfterOccurrences

                InlineSelect {
                    enabled: parent.chosen
                    name: Texts.meeting_occurrences
                    value: fields.series.occurrences
                    options: numbers(50)
                    onChosen: number => fields.form.recurrence.occurrences = number
                }
                Word { text: Texts.meeting_occurrences }
            }
        }
    }

    Connections {
        target: fields.form.series
        function onFocusWanted() {
            unit.forceActiveFocus(Qt.TabFocusReason);
        }
    }
}
