import QtQuick
import Palvora.Choices
import Palvora.Forms
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// How the screens of others appear, and what is shared of the own one.
Column {
    width: parent ? parent.width : 0
    spacing: Theme.spaceXl

    SharedScreenSize { id: size }
    SectionCard {
        title: Texts.room_ssWhenOthersShare

        FormRadios {
            width: parent.width
            horizontalPadding: Theme.spaceL
            text: Texts.settings_windowSizeWhenViewing
            value: size.fullscreen
            options: [
                { value: false, text: Texts.room_ssMaintainSize },
                { value: true, text: Texts.room_ssEnterFullscreen }
            ]
            onChosen: value => size.fullscreen = value
        }
        SwitchRows {
            horizontalPadding: Theme.spaceL
            table: PreferenceSwitches { group: PreferenceSwitches.OthersShare }
        }
    }
    SectionCard {
        title: Texts.room_ssWhenIShare
        SwitchRows {
            horizontalPadding: Theme.spaceL
            table: PreferenceSwitches { group: PreferenceSwitches.IShare }
        }
    }
}
