import QtQuick
import Palvora.Pages.RoomBar
import Palvora.ScreenShare
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

BarButton {
    id: button

    required property RoomBarModel bar
    required property ScreenShareModel sharing

    signal reactionsWanted()

    picture: "more_option"
    text: Texts.room_more
    active: menuOpen
    menuOpen: choices.visible
    Accessible.role: Accessible.ButtonMenu
    onClicked: choices.openAt(button)

    MoreMenu {
        id: more
        meetingId: button.bar.meetingId
        compact: !button.bar.wide
        onReactionsWanted: button.reactionsWanted()
        onShareWanted: button.sharing.press()
    }
    AnchoredMenu {
        id: choices
        above: true
        gap: 14
        entries: more.entries
        onSelected: value => more.choose(value)
    }
}
