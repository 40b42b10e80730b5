import QtQuick
import Palvora.Pages.Room
import Palvora.Texts
import Palvora.Widgets

Window {
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true
    visible: true
    color: page.backdrop

    MeetingRoomPage {
        id: page
        anchors.fill: parent
        meetingId: "m1"
        focus: true
    }
    AppOverlay {
        page: page
        pages: page
    }
}
