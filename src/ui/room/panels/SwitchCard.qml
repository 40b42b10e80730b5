import QtQuick
import Palvora.Choices
import Palvora.Forms
import Palvora.Pages.RoomPanels

// The switches of one group.
RoomPanelCard {
    property alias group: switches.group

    SwitchRows {
        lined: false
        table: PreferenceSwitches { id: switches }
    }
}
