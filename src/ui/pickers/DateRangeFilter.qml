import QtQuick
import Palvora.Pickers
import Palvora.Texts
import Palvora.Widgets

// Narrows a list to a range of days. `past`: of what has been, so that no day to come is offered.
FilterButton {
    id: filter

    required property dateRange range
    property bool past: false
    // Stands there while there is no limit.
    property string title: Texts.meetings_dateRange

    readonly property bool limited: !isNaN(range.start)
    readonly property var presets: past
        ? [AppDatePreset.Today, AppDatePreset.Yesterday, AppDatePreset.Last7, AppDatePreset.Last30,
           AppDatePreset.ThisMonth, AppDatePreset.LastMonth, AppDatePreset.AllTime]
        : [AppDatePreset.Today, AppDatePreset.Yesterday, AppDatePreset.Last7, AppDatePreset.Last30,
           AppDatePreset.Next7, AppDatePreset.Next30, AppDatePreset.AllTime]

    // One without a start is no limit.
    signal rangeChosen(dateRange range)

    iconName: "calendar-blank"
    text: limited ? range.text : title
    active: limited
    menuOpen: picker.item?.visible ?? false
    onClicked: {
        picker.active = true;
        // The program may have been open since yesterday.
        picker.item.lastDate = past ? new Date() : new Date(NaN);
        picker.item.openAt(filter, limited ? range : undefined);
    }

    Loader {
        id: picker
        active: false
        sourceComponent: AppDateRangePicker {
            presets: filter.presets
            onApplied: range => filter.rangeChosen(range)
        }
    }
}
