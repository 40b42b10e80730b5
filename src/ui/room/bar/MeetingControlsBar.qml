import QtQuick
import Palvora.Pages.RoomBar
import Palvora.ScreenShare
import Palvora.Theme

// The controls below the stage of a meeting.
FocusScope {
    id: controls

    property alias meetingId: room.meetingId
    property bool leaveHasMenu: false
    // In a wide window only: a narrow one has it in its header.
    readonly property Item leaveButton: form.item?.leaveButton ?? null

    signal leaveRequested()

    implicitHeight: room.wide ? 77 : 72
    Theme.ofMeeting: true

    RoomBarModel {
        id: room
    }
    ScreenShareModel {
        id: screen
        meetingId: room.meetingId
    }
    Loader {
        id: form
        anchors.fill: parent
        anchors.margins: room.wide ? 5 : 0
        anchors.topMargin: 0
        sourceComponent: room.wide ? wide : compact
    }
    Component {
        id: wide
        WideBar {
            bar: room
            sharing: screen
            leaveHasMenu: controls.leaveHasMenu
            onLeaveRequested: controls.leaveRequested()
        }
    }
    Component {
        id: compact
        CompactBar {
            bar: room
            sharing: screen
        }
    }
}
