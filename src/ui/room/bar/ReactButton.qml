import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Pages.RoomReactions
import Palvora.Texts

BarButton {
    id: button

    required property RoomBarModel bar

    picture: "react_face"
    text: Texts.room_react
    active: menuOpen
    menuOpen: picker.visible
    enabled: bar.live
    Accessible.role: Accessible.ButtonMenu
    onClicked: picker.openAt(button)

    ReactionsPicker {
        id: picker
        meetingId: button.bar.meetingId
    }
}
