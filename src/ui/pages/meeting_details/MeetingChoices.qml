import QtQml
import Palvora.Pages.MeetingDetails
import Palvora.Texts

// What can be done with a meeting, as entries of menus. Their values are what to call.
QtObject {
    id: choices

    required property MeetingDetailsModel details

    readonly property var sharing: [
        { value: () => choices.details.sendInvitation(), text: Texts.meeting_shareLink, icon: "share-network" },
        { value: () => choices.details.copyInvitation(), text: Texts.chat_copy, icon: "copy" },
        { value: () => choices.details.showCode(), text: Texts.meeting_showQr, icon: "qr-code" }
    ]
    readonly property var ending: [
        { value: () => choices.details.end(), text: Texts.meeting_endMeeting, icon: "stop-circle", danger: true }
    ]
    readonly property var changing: [
        { value: () => choices.details.edit(), text: Texts.meeting_editMeeting, icon: "pencil-simple" }
    ].concat(details.canDelete ? [
        { value: () => choices.details.remove(), text: Texts.meeting_deleteMeeting, icon: "trash", danger: true }
    ] : [])
    // As far as the meeting and its viewer allow it.
    readonly property var all: [].concat(details.canShare ? sharing : [], details.canEnd ? ending : [],
                                         details.canEdit ? changing : [])
}
