import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Pages.RoomReactions
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Window {
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true
    visible: true
    color: Theme.room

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
