import QtQuick
import Palvora.HomeActions
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The way into a meeting of the narrow lists, or why there is none.
Item {
    id: control

    required property var meeting
    required property HomeActions actions

    readonly property bool open: meeting.running || meeting.closedAs === ""

    implicitWidth: open ? button.width : closed.width
    implicitHeight: 40

    AppText {
        id: closed
        anchors.verticalCenter: parent.verticalCenter
        visible: !control.open
        text: control.meeting.closedAs ?? ""
        soft: true
        font.pixelSize: Theme.smallSize
    }
    AppIconButton {
        id: button
        visible: control.open
        padding: 10
        radius: width / 2
        iconName: control.meeting.mine ? "video-camera-fill" : "plus-bold"
        tint: Theme.colorInk
        fill: control.meeting.mine ? Theme.tileBlue : Theme.tileGreen
        text: control.meeting.mine && !control.meeting.running ? Texts.commonStart : Texts.commonJoin
        onClicked: {
            if (control.meeting.mine && !control.meeting.running)
                control.actions.startMeeting(control.meeting.meetingUuid);
            else
                control.actions.joinMeeting(control.meeting.meetingUuid);
        }
    }
}
