import QtQuick
import Palvora.Pages.RoomBar
import Palvora.RoomKit
import Palvora.ScreenShare
import Palvora.Texts
import Palvora.Theme

// Everything at hand: devices at the start, what opens and shows in the middle, the way out at the
// end.
Rectangle {
    id: wideBar

    required property RoomBarModel bar
    required property ScreenShareModel sharing
    required property bool leaveHasMenu
    readonly property Item leaveButton: leave

    // Beside an open panel: what is used less is in the menu then.
    readonly property bool tight: width < 760

    signal leaveRequested()

    radius: Theme.radiusCard
    color: Theme.roomBar

    DeviceButtons {
        id: devices
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceLl
        anchors.verticalCenter: parent.verticalCenter
        bar: wideBar.bar
    }
    Row {
        // In the middle of the bar, or of what the others leave.
        readonly property real start: devices.anchors.leftMargin + devices.width
        readonly property real end: leave.width + leave.anchors.rightMargin
        readonly property bool fits: (wideBar.width - width) / 2 > Math.max(start, end) + 8

        anchors.centerIn: parent
        anchors.horizontalCenterOffset: fits ? 0 : (start - end) / 2
        spacing: wideBar.tight ? 8 : 20

        Row {
            PeopleButton { bar: wideBar.bar }
            BarChevron {
                visible: !wideBar.tight
                text: Texts.room_invite
                menu: PeopleMenu { meetingId: wideBar.bar.meetingId }
            }
        }
        Row {
            ChatButton { bar: wideBar.bar }
            BarChevron {
                visible: !wideBar.tight
                text: Texts.room_chatSettings
                menu: ChatMenu {}
            }
        }
        ReactButton {
            bar: wideBar.bar
            visible: !wideBar.tight
        }
        ShareButton {
            bar: wideBar.bar
            sharing: wideBar.sharing
            visible: !wideBar.tight
        }
        BarButton {
            picture: wideBar.bar.gallery ? "speaker_view" : "grid_view"
            text: wideBar.bar.gallery ? Texts.room_speakerView : Texts.room_gridView
            active: !wideBar.bar.gallery
            enabled: wideBar.bar.canChangeView
            visible: !wideBar.tight
            onClicked: wideBar.bar.changeView()
        }
        MoreButton {
            bar: wideBar.bar
            sharing: wideBar.sharing
            compact: wideBar.tight
        }
    }
    LeaveSplitButton {
        id: leave
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceLl
        anchors.verticalCenter: parent.verticalCenter
        text: Texts.waitingLeave2
        showChevron: wideBar.leaveHasMenu
        onClicked: wideBar.leaveRequested()
    }
}
