import QtQuick
import Palvora.Frames
import Palvora.Pages.PersonalRoom
import Palvora.Texts

PageFrame {
    id: page

    title: Texts.home_personalMeetingRoom
    home: "/home"
    scrolling: false

    PersonalRoomTab {
        x: page.margin
        width: parent.width - 2 * x
        height: parent.height
    }
}
