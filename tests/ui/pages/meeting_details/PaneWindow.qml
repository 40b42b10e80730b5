import QtQuick
import Palvora.Pages.MeetingDetails
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A page with the details of one meeting beside something else.
Window {
    id: window

    property string meetingId
    property bool dark: false
    property int gone: 0

    visible: true
    color: area.Theme.page
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true

    Item {
        id: area
        anchors.fill: parent
        Theme.ofMeeting: window.dark

        MeetingPane {
            anchors.fill: parent
            meetingId: window.meetingId
            onGone: ++window.gone
        }
        AppOverlay {
            anchors.fill: parent
        }
    }
}
