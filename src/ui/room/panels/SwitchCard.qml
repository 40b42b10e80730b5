import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Theme
import Palvora.Widgets

// The switches of one group.
RoomPanelCard {
    id: card

    property alias group: switches.group
    readonly property alias model: switches

    PreferenceSwitches { id: switches }
    Repeater {
        // By number, so that a switch glides and keeps the keyboard when the texts are told anew.
        model: switches.rows.length

        AppSwitchListTile {
            required property int index
            readonly property var row: switches.rows[index]

            width: parent.width
            horizontalPadding: Theme.spaceM
            text: row?.text ?? ""
            subtitle: row?.description ?? ""
            value: row?.value ?? false
            enabled: row?.enabled ?? false
            opacity: enabled ? 1 : 0.5
            onToggleRequested: switches.toggle(index)
        }
    }
}
