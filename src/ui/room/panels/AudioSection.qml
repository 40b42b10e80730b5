import QtQuick
import Palvora.Devices
import Palvora.Pages.RoomPanels

// Where the meeting is heard, and with what the user speaks.
PanelScroll {
    DeviceSelect {
        width: parent.width
        kind: DeviceMenu.Speaker
    }
    DeviceSelect {
        width: parent.width
        kind: DeviceMenu.Microphone
    }
}
