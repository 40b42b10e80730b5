import QtQuick
import Palvora.Forms
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What forms and settings are made of.
Column {
    id: page

    spacing: 36

    Shelf {
        name: "SectionCard, FormRow"
        SectionCard {
            width: Math.min(page.width, 560)
            title: Texts.settings_tabSecurity
            FormRow {
                width: parent.width
                horizontalPadding: Theme.spaceL
                text: Texts.settings_defaultDuration
                AppSelect { width: 200; model: [30, 45, 60].map(minutes => Texts.settings_minutes(minutes)) }
            }
            FormRow {
                width: parent.width
                horizontalPadding: Theme.spaceL
                text: Texts.settings_autoRecord
                note: Texts.settings_autoRecordDesc
                AppSwitch { value: true; onToggleRequested: on => value = on }
            }
            AppSwitchListTile { width: parent.width; text: Texts.settings_showReaction; subtitle: Texts.settings_showReactionDesc }
        }
        Column {
            width: Math.min(page.width, 460)
            FormRow {
                width: parent.width
                captionWidth: 150
                text: Texts.meeting_waitingRoom
                AppSwitch { onToggleRequested: on => value = on }
            }
            FormRow {
                width: parent.width
                captionWidth: 150
                optional: true
                text: Texts.meeting_recurrence
                AppSelect { width: 160; model: [Texts.meeting_repeatDaily, Texts.meeting_repeatWeekly] }
            }
        }
    }
}
