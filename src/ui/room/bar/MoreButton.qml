import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Pages.RoomReactions
import Palvora.ScreenShare
import Palvora.Texts
import Palvora.Widgets

BarButton {
    id: button

    required property RoomBarModel bar
    required property ScreenShareModel sharing
    // Has what there is no button for, too.
    property bool compact: false

    picture: "more_option"
    text: Texts.room_more
    active: menuOpen
    menuOpen: choices.visible
    Accessible.role: Accessible.ButtonMenu
    onClicked: choices.openAt(button)

    MoreMenu {
        id: more
        meetingId: button.bar.meetingId
        compact: button.compact
        onReactionsWanted: picker.openAt(button)
        onShareWanted: button.sharing.press()
    }
    ReactionsPicker {
        id: picker
        meetingId: button.bar.meetingId
    }
    AnchoredMenu {
        id: choices
        above: true
        gap: 14
        entries: more.entries
        onSelected: value => more.choose(value)
    }
}
