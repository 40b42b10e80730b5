import QtQuick
import Palvora.Pages.RoomMini
import Palvora.Pages.RoomStage
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The meeting in the small window. What needs more room brings the large window back.
FocusScope {
    id: view

    required property string meetingId
    required property bool leaveHasMenu
    // What the large window says around its stage.
    required property string endingText
    required property string recordingIcon
    required property string recordingText
    // Above it are the ways out and who waits.
    readonly property real stageTop: stage.y

    signal exitRequested()
    signal leaveRequested()
    signal chatRequested()

    Theme.ofMeeting: true
    Keys.onEscapePressed: exitRequested()

    MiniModel {
        id: meeting
        size: Qt.size(stage.width, stage.height)
        pixelRatio: Screen.devicePixelRatio
    }

    Rectangle {
        anchors.fill: parent
        color: Theme.miniRoom
    }
    MiniTitleBar {
        id: titleBar
        width: parent.width
        title: meeting.reconnecting ? Texts.room_reconnectingEllipsis : view.endingText || meeting.appName
        alarming: meeting.reconnecting || view.endingText !== ""
        recordingIcon: view.recordingIcon
        recordingText: view.recordingText
        onExitRequested: view.exitRequested()
    }
    WaitingBanner {
        id: waiting
        anchors.top: titleBar.bottom
        width: parent.width
        text: meeting.waiting
        onClicked: view.exitRequested()
        Unasked.matter: meeting.newcomer
        Unasked.once: true
        onAdmitClicked: meeting.admit(meeting.newcomer)
    }
    Item {
        id: stage
        anchors.top: waiting.bottom
        anchors.bottom: controls.top
        width: parent.width
        clip: true

        Repeater {
            model: meeting.tiles
            ParticipantTile {
                required place
                meetingId: view.meetingId
                localIsMirrored: meeting.localIsMirrored
                onFitToggled: meeting.toggleFit(identity)
            }
        }
    }
    MiniControls {
        id: controls
        anchors.bottom: parent.bottom
        width: parent.width
        focus: true
        meeting: meeting
        leaveHasMenu: view.leaveHasMenu
        onExitRequested: view.exitRequested()
        onLeaveRequested: view.leaveRequested()
    }
    // Files are for the chat. On their way to another program they only pass.
    DropArea {
        id: files
        anchors.fill: parent
        keys: ["text/uri-list"]
    }
    Timer {
        interval: 400
        running: files.containsDrag
        onTriggered: view.chatRequested()
    }
}
