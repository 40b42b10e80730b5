import QtQuick
import Palvora.HomeActions
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What the user can do with one meeting. Rows line up: a button that is missing leaves its place.
Row {
    id: buttons

    required property var meeting
    required property HomeActions actions

    spacing: Theme.spaceS

    RoundedButton {
        iconName: buttons.meeting.mine ? "video-camera-fill" : "plus-bold"
        tint: Theme.colorInk
        fill: buttons.meeting.mine ? Theme.tileBlue : Theme.tileGreen
        text: buttons.meeting.mine && !buttons.meeting.live ? Texts.room_startMeeting : Texts.commonJoin
        onClicked: {
            if (buttons.meeting.mine)
                buttons.actions.startMeeting(buttons.meeting.meetingUuid);
            else
                buttons.actions.joinMeeting(buttons.meeting.meetingUuid);
        }
    }
    RoundedButton {
        visible: buttons.meeting.mine && !buttons.meeting.live
        iconName: "pencil-simple"
        fill: Theme.field
        text: Texts.chat_edit
        onClicked: buttons.actions.editMeeting(buttons.meeting.meetingUuid)
    }
    RoundedButton {
        visible: buttons.meeting.mine && !buttons.meeting.live
        iconName: "trash"
        tint: Theme.errorText
        fill: Theme.errorSoft
        text: Texts.commonDelete
        onClicked: buttons.actions.deleteMeeting(buttons.meeting.meetingUuid)
    }

    component RoundedButton: AppIconButton {
        iconSize: 16
        padding: Theme.spaceS
    }
}
