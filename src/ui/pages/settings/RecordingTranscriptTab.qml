import QtQuick
import Palvora.Forms
import Palvora.Pages.Settings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Whether and where new meetings are recorded, and how long that is kept.
SectionCard {
    title: Texts.settings_tabRecording

    SettingsChoices { id: choices }

    SettingSwitches { group: AccountSwitches.Recording }
    FormRadios {
        width: parent.width
        horizontalPadding: Theme.spaceL
        enabled: choices.loaded
        text: Texts.settings_recordingLocation
        value: choices.recordingLocation
        options: choices.recordingLocations
        onChosen: value => choices.recordingLocation = value
    }
    FormSelect {
        width: parent.width
        horizontalPadding: Theme.spaceL
        enabled: choices.loaded
        text: Texts.settings_retentionPeriod
        value: choices.retention
        options: choices.retentions
        onChosen: value => choices.retention = value
    }
}
