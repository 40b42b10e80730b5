import QtQuick
import Palvora.Frames
import Palvora.HomeActions
import Palvora.Pages.Meetings
import Palvora.Texts
import Palvora.Theme

// All meetings: in columns with details beside them, or as one list in a narrow window.
PlainPage {
    id: page

    title: Texts.dash_meetings

    MeetingsModel {
        id: list
        narrow: !page.Theme.wide
    }
    HomeActions { id: homeActions }

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }
    Loader {
        anchors.fill: parent
        focus: true
        sourceComponent: Theme.wide ? wide : narrow
    }
    Component {
        id: wide
        MeetingRooms {
            meetings: list
            actions: homeActions
        }
    }
    Component {
        id: narrow
        NarrowMeetings {
            meetings: list
            actions: homeActions
        }
    }
}
