import QtQuick
import QtQuick.Layouts
import Palvora.Devices
import Palvora.Pages.RoomMini
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The few controls of the small window.
FocusScope {
    id: controls

    required property MiniModel meeting
    required property bool leaveHasMenu

    signal exitRequested()
    signal leaveRequested()

    height: 72
    onActiveFocusChanged: if (!activeFocus) ground.focus = true

    RoomMediaSwitches {
        id: media
    }
    // Has the keyboard until one tabs to a button, and again after that: whoever comes back and types on
    // would be heard. After a press here a Tab, too, is meant for another program.
    Rectangle {
        id: ground
        anchors.fill: parent
        focus: true
        color: Theme.miniBar
        Keys.onTabPressed: if (!LastInput.wasPressed()) nextItemInFocusChain(true).forceActiveFocus(Qt.TabFocusReason)
        Keys.onBacktabPressed: event => event.accepted = LastInput.wasPressed()
    }
    RowLayout {
        anchors.fill: parent
        anchors.leftMargin: Theme.spaceL
        anchors.rightMargin: Theme.spaceL
        spacing: 0

        MiniButton {
            picture: media.microphoneOn ? "mic_on" : "mute"
            text: media.microphoneBusy ? Texts.room_deviceSwitching : media.microphoneOn ? Texts.room_mute : Texts.room_unmute
            busy: media.microphoneBusy
            Unasked.matter: media.microphoneTurnedOff
            Unasked.once: true
            Unasked.stops: media.microphoneOn
            barred: !media.microphoneAllowed
            reason: Texts.room_audioDisabledByHost
            Accessible.name: Texts.room_microphone
            Accessible.checkable: true
            Accessible.checked: media.microphoneOn
            rapid: true
            onClicked: media.toggleMicrophone()
        }
        Item { Layout.fillWidth: true }
        MiniButton {
            picture: media.cameraOn ? "video_on" : "video_off"
            text: media.cameraBusy ? Texts.room_deviceSwitching : media.cameraOn ? Texts.room_tileStopVideo : Texts.room_tileStartVideo
            busy: media.cameraBusy
            Unasked.matter: media.cameraTurnedOff
            Unasked.once: true
            Unasked.stops: media.cameraOn
            barred: !media.cameraAllowed
            reason: Texts.room_videoDisabledByHost
            Accessible.name: Texts.room_camera
            Accessible.checkable: true
            Accessible.checked: media.cameraOn
            rapid: true
            onClicked: media.toggleCamera()
        }
        Item { Layout.fillWidth: true }
        MiniButton {
            picture: "screen_share"
            text: Texts.room_shareScreen
            active: controls.meeting.sharing
            Unasked.matter: controls.meeting.sharing
            onClicked: controls.meeting.sharing ? controls.meeting.stopSharing() : controls.exitRequested()
        }
        Item { Layout.fillWidth: true }
        MiniButton {
            picture: "more_option"
            text: Texts.room_more
            onClicked: controls.exitRequested()
        }
        Item { Layout.fillWidth: true }
        MiniLeaveButton {
            text: Texts.room_leaveMeeting
            showChevron: controls.leaveHasMenu
            onClicked: controls.leaveRequested()
        }
    }
}
