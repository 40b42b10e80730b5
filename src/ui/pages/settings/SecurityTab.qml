import QtQuick
import Palvora.Forms
import Palvora.Pages.Settings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Who gets into new meetings, and how.
SectionCard {
    title: Texts.settings_tabSecurity

    SettingsChoices { id: choices }

    SettingSwitches { group: AccountSwitches.Security }
    FormRadios {
        width: parent.width
        horizontalPadding: Theme.spaceL
        visible: choices.waitingRoom
        text: Texts.settings_waitingRoomScope
        value: choices.waitingRoomScope
        options: choices.waitingRoomScopes
        onChosen: value => choices.waitingRoomScope = value
    }
}
