import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Pages.RoomReactions
import Palvora.Texts
import Palvora.Widgets

Window {
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true
    visible: true
    color: "#0B0F17"

    FocusScope {
        id: page
        anchors.fill: parent
        focus: true

        ReactionsOverlay {
            anchors.fill: parent
            anchors.bottomMargin: bar.height
        }
        MeetingControlsBar {
            id: bar
            width: parent.width
            anchors.bottom: parent.bottom
            meetingId: "m1"
            focus: true
        }
    }
    AppOverlay {
        page: page
        pages: page
    }
}
