import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Shows what the meeting is heard with, and offers the other outputs.
AnchoredMenuButton {
    id: button

    entries: outputs.entries
    visible: entries.length > 0
    iconName: outputs.picture
    iconSize: 24
    tint: Theme.colorInk
    text: Texts.room_audioOutput
    onSelected: value => outputs.choose(value)

    SpeakerMenu {
        id: outputs
    }
}
