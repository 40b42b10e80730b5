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
        x: (parent.width - width) / 2
        width: Math.min(parent.width - 2 * page.margin, page.maximumWidth)
        height: parent.height
    }
}
