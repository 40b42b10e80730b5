import QtQuick
import Palvora.Pages.Room
import Palvora.Texts
import Palvora.Widgets

Window {
    visible: true

    MeetingRoomPage {
        id: page
        LayoutMirroring.enabled: Texts.rightToLeft
        LayoutMirroring.childrenInherit: true
        anchors.fill: parent
        meetingId: "m1"
        focus: true
    }
    AppOverlay {
        page: page
        pages: page
    }
}
