import QtQuick
import Palvora.Pages.Meetings
import Palvora.Pickers

// Asks for the days that a list of meetings is narrowed to.
Loader {
    id: loader

    property MeetingsModel meetings

    function open(item: Item, model: MeetingsModel, past: bool) {
        meetings = model;
        active = true;
        const preset = AppDatePreset;
        item_.presets = past
            ? [preset.Today, preset.Yesterday, preset.Last7, preset.Last30, preset.ThisMonth, preset.LastMonth, preset.AllTime]
            : [preset.Today, preset.Yesterday, preset.Last7, preset.Last30, preset.Next7, preset.Next30, preset.AllTime];
        item_.lastDate = past ? new Date() : new Date(NaN);
        item_.openAt(item, isNaN(model.range.start) ? undefined : model.range);
    }
    readonly property AppDateRangePicker item_: item

    active: false
    sourceComponent: AppDateRangePicker {
        onApplied: range => loader.meetings.setRange(range)
    }
}
