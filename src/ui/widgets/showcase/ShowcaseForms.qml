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
            FormSelect {
                width: parent.width
                horizontalPadding: Theme.spaceL
                text: Texts.settings_defaultDuration
                options: [30, 45, 60].map(minutes => ({ value: minutes, text: Texts.settings_minutes(minutes) }))
                value: 45
                onChosen: minutes => value = minutes
            }
            FormSwitch {
                width: parent.width
                horizontalPadding: Theme.spaceL
                text: Texts.settings_autoRecord
                note: Texts.settings_autoRecordDesc
                value: true
                onChosen: on => value = on
            }
            FormRadios {
                width: parent.width
                horizontalPadding: Theme.spaceL
                text: Texts.settings_recordingLocation
                options: [
                    { value: "cloud", text: Texts.settings_recordingCloud, enabled: false, reason: Texts.settings_recordingCloudUnavailable },
                    { value: "local", text: Texts.settings_recordingLocal }
                ]
                value: "local"
                onChosen: place => value = place
            }
            AppSwitchListTile { width: parent.width; text: Texts.settings_showReaction; subtitle: Texts.settings_showReactionDesc }
        }
        Column {
            width: Math.min(page.width, 460)
            FormSwitch { width: parent.width; captionWidth: 150; text: Texts.meeting_waitingRoom }
            FormSelect {
                width: parent.width
                captionWidth: 150
                optional: true
                text: Texts.meeting_recurrence
                options: [{ value: "DAY", text: Texts.meeting_repeatDaily }, { value: "WEEK", text: Texts.meeting_repeatWeekly }]
                value: "DAY"
            }
            FormRadios {
                width: parent.width
                captionWidth: 150
                text: Texts.meeting_participantAudio
                options: [{ value: true, text: Texts.meeting_on }, { value: false, text: Texts.meeting_off }]
                value: false
                onChosen: on => value = on
            }
            FormSelect {
                width: parent.width
                above: true
                text: Texts.meeting_timeZone
                options: [{ value: 0, text: "GMT(+0), London" }]
                value: 0
            }
        }
    }
}
