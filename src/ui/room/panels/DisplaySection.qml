import QtQuick
import Palvora.Choices
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Widgets

// What of chat and reactions is shown over the meeting.
PanelScroll {
    property alias tab: tabs.currentIndex

    AppTabs {
        id: tabs
        width: parent.width
        labels: [Texts.room_displayTabChat, Texts.room_displayTabReaction]
    }
    SwitchCard {
        group: tabs.currentIndex === 0 ? PreferenceSwitches.Chat : PreferenceSwitches.Reactions
    }
}
