import QtQuick
import Palvora.Forms
import Palvora.Pages.Settings
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Language, time zone, and what new meetings begin with.
SectionCard {
    id: section

    title: Texts.settings_tabGeneral

    SettingsChoices { id: choices }

    FormSelect {
        width: parent.width
        horizontalPadding: Theme.spaceL
        controlWidth: 240
        text: Texts.settingsLanguage
        value: choices.language
        options: choices.languages
        onChosen: value => choices.language = value
    }
    FormRow {
        id: zone
        width: parent.width
        horizontalPadding: Theme.spaceL
        text: Texts.settings_timeZone
        named: true

        AppSearchSelect {
            width: Math.min(440, zone.room)
            name: zone.text
            enabled: choices.loaded
            options: choices.timeZones
            value: choices.timeZone
            onPicked: value => choices.timeZone = value
        }
    }
    FormSelect {
        width: parent.width
        horizontalPadding: Theme.spaceL
        controlWidth: 240
        enabled: choices.loaded
        text: Texts.settings_defaultDuration
        value: choices.duration
        options: choices.durations
        onChosen: value => choices.duration = value
    }
    SettingSwitches { group: AccountSwitches.Scheduling }
}
