import QtQuick
import Palvora.HomeActions
import Palvora.Pages.Meetings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What one does with a meeting of the wide lists.
Row {
    id: buttons

    required property var meeting
    required property MeetingsModel meetings
    required property HomeActions actions
    // Without the menu, where one only enters.
    property bool brief: false

    readonly property bool past: meeting.past ?? false
    readonly property var percent: meetings.downloads[meeting.rowKey]

    spacing: Theme.spaceS

    component Small: AppIconButton {
        iconSize: 16
        padding: 7
        fill: Theme.field
    }

    Small {
        visible: (buttons.meeting.canStart ?? false) && !(buttons.past && buttons.brief)
        iconName: "video-camera-fill"
        tint: Theme.colorInk
        fill: Theme.tileBlue
        text: Texts.room_startMeeting
        onClicked: buttons.actions.startMeeting(buttons.meeting.meetingUuid)
    }
    Small {
        visible: !buttons.past && !buttons.meeting.mine
        iconName: "plus-bold"
        tint: Theme.colorInk
        fill: Theme.tileGreen
        text: Texts.commonJoin
        onClicked: buttons.actions.joinMeeting(buttons.meeting.meetingUuid)
    }
    Small {
        visible: !buttons.past
        iconName: "link"
        text: Texts.commonCopyLink
        onClicked: buttons.meetings.copyLink(buttons.meeting.rowKey)
    }
    Small {
        visible: buttons.past && (buttons.meeting.hasRecording ?? false)
        iconName: buttons.percent === undefined ? "download-simple" : "x"
        text: buttons.percent === undefined ? Texts.home_recording : Texts.commonCancel + " (" + buttons.percent + "%)"
        focusPolicy: Qt.TabFocus  // a space after the click would stop it
        onClicked: buttons.meetings.download(buttons.meeting.rowKey)
    }
    Small {
        visible: buttons.past && (buttons.meeting.hasTranscript ?? false)
        iconName: "chat-circle-dots"
        text: Texts.meetings_transcript
        onClicked: buttons.meetings.openChat(buttons.meeting.rowKey)
    }
    AnchoredMenuButton {
        visible: (!buttons.brief || buttons.past) && entries.length > 0
        iconSize: 16
        padding: 7
        fill: Theme.field
        entries: {
            const list = [];
            if (!buttons.meeting.retired)
                list.push({ value: "share", text: Texts.meeting_showQr, icon: "qr-code" });
            if (buttons.meeting.mine && !buttons.meeting.retired)
                list.push({ value: "edit", text: Texts.meeting_editMeeting, icon: "pencil-simple" });
            if (buttons.meeting.canDelete)
                list.push({ value: "delete", text: Texts.meeting_deleteMeeting, icon: "trash", danger: true });
            return list;
        }
        onSelected: value => {
            if (value === "share")
                buttons.meetings.share(buttons.meeting.rowKey);
            else if (value === "edit")
                buttons.actions.editMeeting(buttons.meeting.meetingUuid);
            else
                buttons.actions.deleteMeeting(buttons.meeting.meetingUuid, buttons.past);
        }
    }
}
