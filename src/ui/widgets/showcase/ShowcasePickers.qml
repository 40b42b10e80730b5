import QtQuick
import Palvora.Pickers
import Palvora.Texts
import Palvora.Widgets

// What is chosen: days, times, durations, numbers, one of many.
Column {
    id: page

    required property string show

    readonly property list<string> zones: ["GMT(-8), Los Angeles/Vancouver", "GMT(-3), São Paulo/Buenos Aires",
        "GMT(+0), London/Lisbon", "GMT(+2), Cairo/Johannesburg", "GMT(+5:30), New Delhi/Mumbai", "GMT(+9), Tokyo/Seoul"]

    spacing: 36

    Timer {
        interval: 300
        running: page.show !== ""
        onTriggered: ({ day, time, duration, zone, range })[page.show]?.clicked()
    }

    Shelf {
        name: "AppDateField, AppTimeField, AppDurationField, AppSearchSelect"
        AppDateField {
            id: day
            label: Texts.meeting_startDateTime
            day: new Date(Date.UTC(2026, 0, 9))
            onPicked: picked => day.day = picked
        }
        AppTimeField {
            id: time
            label: Texts.adminColTime
            minutes: 14 * 60 + 5
            onPicked: picked => minutes = picked
        }
        AppDurationField {
            id: duration
            label: Texts.meeting_duration
            minutes: 90
            onPicked: picked => minutes = picked
        }
        AppSearchSelect {
            id: zone
            label: Texts.meeting_timeZone
            options: page.zones
            value: page.zones[4]
            onPicked: picked => value = picked
        }
        AppSearchSelect { label: Texts.meeting_timeZone; placeholderText: Texts.adminSearchHint; errorText: Texts.meeting_titleRequired }
        AppTimeField { label: Texts.adminColTime; minutes: 0; enabled: false }
    }
    Shelf {
        name: "fieldHeight: 34"
        AppDateField { width: 170; fieldHeight: 34; day: new Date(Date.UTC(2026, 0, 9)) }
        AppTimeField { width: 110; fieldHeight: 34; minutes: 545 }
        AppDurationField { width: 110; fieldHeight: 34; minutes: 45; brief: true }
    }
    Shelf {
        name: "NumberStepper, BoxedTextField"
        NumberStepper { value: 30; maximum: 59; onChangeRequested: asked => value = asked }
        NumberStepper { value: 0; maximum: 12 }
        BoxedTextField { placeholderText: Texts.meeting_topicHint }
        BoxedTextField { text: "Weekly أسبوعي 🎉 Hxg"; iconName: "magnifying-glass"; clearable: true }
    }
    Shelf {
        name: "AppDateRangePicker"
        AppButton {
            id: range
            compact: true
            kind: AppButton.Neutral
            iconName: "calendar-blank"
            text: Texts.dateRange_title
            onClicked: {
                dates.openAt(range, undefined);
                dates.model.applyPreset(AppDatePreset.Last7);
            }
            AppDateRangePicker { id: dates }
        }
    }
}
