import QtQuick
import Palvora.HomeActions
import Palvora.Pages.Meetings
import Palvora.Theme

// All meetings: in columns with details beside them, or as one list in a narrow window.
FocusScope {
    id: page

    focus: true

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
