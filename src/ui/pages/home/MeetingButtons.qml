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

    // The row may go before its buttons do.
    readonly property bool mine: meeting?.mine ?? false
    readonly property bool waits: mine && !meeting?.live

    spacing: Theme.spaceS

    RoundedButton {
        iconName: buttons.mine ? "video-camera-fill" : "plus-bold"
        tint: Theme.colorInk
        fill: buttons.mine ? Theme.tileBlue : Theme.tileGreen
        text: buttons.waits ? Texts.room_startMeeting : Texts.commonJoin
        onClicked: {
            if (buttons.mine)
                buttons.actions.startMeeting(buttons.meeting.meetingUuid);
            else
                buttons.actions.joinMeeting(buttons.meeting.meetingUuid);
        }
    }
    RoundedButton {
        visible: buttons.waits
        iconName: "pencil-simple"
        fill: Theme.field
        text: Texts.chat_edit
        onClicked: buttons.actions.editMeeting(buttons.meeting.meetingUuid)
    }
    RoundedButton {
        visible: buttons.waits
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
