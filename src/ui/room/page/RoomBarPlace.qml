import QtQuick
import Palvora.Pages.Room
import Palvora.RoomKit
import Palvora.Texts
import Palvora.Theme

// The controls bar; a program without one has a plain button to leave.
FocusScope {
    id: place

    required property MeetingRoomModel room
    readonly property Item leaveButton: bar.item?.leaveButton ?? plain

    implicitHeight: bar.item ? bar.item.implicitHeight : room.wide ? 72 : 0

    Loader {
        id: bar
        anchors.fill: parent
        focus: true
        Component.onCompleted: {
            const source = place.room.part("RoomBar/MeetingControlsBar");
            if (source != "")
                setSource(source, { meetingId: place.room.meetingId });
        }
    }
    Connections {
        target: bar.item
        ignoreUnknownSignals: true
        function onLeaveRequested() {
            place.room.leave();
        }
    }
    LeaveSplitButton {
        id: plain
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceLl
        anchors.verticalCenter: parent.verticalCenter
        visible: !bar.item && place.room.wide
        text: Texts.waitingLeave2
        showChevron: place.room.leaveHasMenu
        onClicked: place.room.leave()
    }
}
