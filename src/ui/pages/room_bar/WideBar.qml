import QtQuick
import Palvora.Pages.RoomBar
import Palvora.RoomKit
import Palvora.ScreenShare
import Palvora.Texts

// Everything at hand: devices at the start, what opens and shows in the middle, the way out at the
// end.
Rectangle {
    id: wideBar

    required property RoomBarModel bar
    required property ScreenShareModel sharing
    readonly property Item leaveButton: leave

    signal leaveRequested()

    radius: 12
    color: "#000000"

    DeviceButtons {
        id: devices
        anchors.left: parent.left
        anchors.leftMargin: 20
        anchors.verticalCenter: parent.verticalCenter
        bar: wideBar.bar
    }
    Row {
        anchors.centerIn: parent
        spacing: 20

        PeopleButton { bar: wideBar.bar }
        ChatButton { bar: wideBar.bar }
        ShareButton {
            meetingId: wideBar.bar.meetingId
            sharing: wideBar.sharing
        }
        BarButton {
            picture: wideBar.bar.gallery ? "speaker_view" : "grid_view"
            text: wideBar.bar.gallery ? Texts.room_speakerView : Texts.room_gridView
            enabled: wideBar.bar.canChangeView
            onClicked: wideBar.bar.changeView()
        }
        MoreButton {
            bar: wideBar.bar
            sharing: wideBar.sharing
        }
    }
    LeaveSplitButton {
        id: leave
        anchors.right: parent.right
        anchors.rightMargin: 20
        anchors.verticalCenter: parent.verticalCenter
        text: Texts.waitingLeave2
        showChevron: wideBar.bar.leaveHasMenu
        onClicked: wideBar.leaveRequested()
    }
}
