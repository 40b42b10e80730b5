import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Texts

BarButton {
    required property RoomBarModel bar

    picture: "chat"
    text: Texts.settings_chatGroup
    count: bar.unread
    active: bar.wide && bar.chatOpen
    Accessible.checkable: true
    Accessible.checked: bar.chatOpen
    onClicked: bar.toggleChat()
}
