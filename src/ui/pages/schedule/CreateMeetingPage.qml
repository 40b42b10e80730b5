import QtQuick
import Palvora.Forms
import Palvora.Invite
import Palvora.Pages.Schedule
import Palvora.Texts
import Palvora.Theme

FormFrame {
    id: page

    // The meeting to change; a new one without it.
    property string meetingId

    title: form.editing ? Texts.meeting_editMeeting : Texts.meeting_scheduleMeeting
    home: "/meetings"
    maximumWidth: 640
    model: form
    actionText: form.editing ? Texts.hosts_save : Texts.commonCreate
    loading: form.loading
    failure: form.failure
    onRetried: form.reload()
    onAccepted: form.save()
    onHasContentChanged: if (hasContent) title.forceActiveFocus()

    // From anywhere in the form.
    Shortcut {
        sequences: ["Ctrl+Return", "Ctrl+Enter"]
        enabled: page.activeFocus && page.hasContent
        onActivated: form.save()
    }
    CreateMeetingModel {
        id: form
        meetingId: page.meetingId
        onFinished: page.leave(true)
    }

    Column {
        width: parent.width
        spacing: Theme.spaceXl

        Column {
            width: parent.width
            spacing: Theme.spaceL

            FormTextField {
                id: title
                width: parent.width
                focus: true
                field: form.title
                fill: Theme.field
                radius: Theme.radius
                fieldHeight: Theme.controlHeight
                label: Texts.meeting_topicLabel
                placeholderText: page.inDialog ? Texts.meeting_topicHint : Texts.meeting_nameConference
                next: agenda.input
            }
            FormTextArea {
                id: agenda
                width: parent.width
                field: form.agenda
                label: Texts.meeting_agendaLabel + " " + Texts.meeting_optional
                placeholderText: page.inDialog ? Texts.meeting_agendaAddHint : Texts.meeting_agendaHint
                minimumHeight: 72
                maximumHeight: 160
            }
        }
        WhenFields {
            width: parent.width
            visible: form.hasTimes
            form: form
        }
        RecurrenceFields {
            width: parent.width
            form: form
            brief: !page.inDialog
        }
        Loader {
            width: parent.width
            sourceComponent: !form.editing || form.hasUninvited
                || (form.recurrence.on && page.inDialog) ? invitees : people
        }
        OptionFields {
            width: parent.width
            form: form
            brief: !page.inDialog
        }
    }
    Component {
        id: invitees
        InviteField {
            id: inviteField
            model: form.invite
            large: true
            label: Texts.meeting_inviteLabel
            placeholderText: Texts.meeting_inviteHint

            Connections {
                target: form.people
                function onFocusWanted() {
                    inviteField.input.forceActiveFocus(Qt.TabFocusReason);
                }
            }
        }
    }
    Component {
        id: people
        PeopleCard {
            meetingId: form.meetingId
            enabled: !form.busy
        }
    }
}
