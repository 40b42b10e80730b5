import QtQuick
import Palvora.Pages.Room
import Palvora.Texts
import Palvora.Widgets

Window {
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true
    visible: true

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
