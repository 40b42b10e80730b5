import QtQuick
import Palvora.Choices
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// How shared screens appear, and what the user shares.
PanelScroll {
    spacing: Theme.spaceM

    SharedScreenSize { id: size }
    RoomPanelSectionLabel {
        text: Texts.room_ssWhenOthersShare
    }
    RoomPanelCard {
        padding: Theme.spaceM

        Column {
            x: Theme.spaceM
            width: parent.width - 2 * x
            spacing: Theme.spaceXs

            AppText {
                width: parent.width
                bottomPadding: Theme.spaceXs
                text: Texts.room_ssWindowSize
                font.weight: Font.Medium
            }
            AppRadioButton {
                width: parent.width
                text: Texts.room_ssMaintainSize
                checked: !size.fullscreen
                onClicked: size.fullscreen = false
            }
            AppRadioButton {
                width: parent.width
                text: Texts.room_ssEnterFullscreen
                checked: size.fullscreen
                onClicked: size.fullscreen = true
            }
        }
    }
    SwitchCard {
        group: PreferenceSwitches.OthersShare
    }
    RoomPanelSectionLabel {
        topPadding: Theme.spaceS
        text: Texts.room_ssWhenIShare
    }
    SwitchCard {
        group: PreferenceSwitches.IShare
    }
}
