import QtQuick
import Palvora.Choices
import Palvora.Forms
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What of chat and reactions is shown over a meeting: the same switches as in the meeting.
Column {
    width: parent ? parent.width : 0
    spacing: Theme.spaceXl

    SectionCard {
        title: Texts.settings_chatGroup
        SwitchRows {
            horizontalPadding: Theme.spaceL
            table: PreferenceSwitches { group: PreferenceSwitches.ChatInSettings }
        }
    }
    SectionCard {
        title: Texts.settings_reactionsGroup
        SwitchRows {
            horizontalPadding: Theme.spaceL
            table: PreferenceSwitches { group: PreferenceSwitches.ReactionsInSettings }
        }
    }
}
