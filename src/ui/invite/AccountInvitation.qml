import QtQuick
import Palvora.Forms
import Palvora.Invite
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Invites somebody to have an account: any user, or a host. Answers with true when it is sent.
AppModal {
    id: dialog

    property alias toHost: form.toHost

    unsaved: form.unsaved
    title: toHost ? Texts.hosts_inviteTitle : Texts.adminInviteUserTitle
    body: toHost ? "" : Texts.adminInviteHint

    AccountInvitationModel {
        id: form
        onFinished: dialog.finished(true)
    }
    Column {
        width: parent.width
        spacing: Theme.spaceL

        FormTextField {
            width: parent.width
            first: true
            field: form.name
            label: dialog.toHost ? Texts.hosts_fullName : Texts.adminInviteName
            placeholderText: dialog.toHost ? Texts.hosts_fullNameHint : ""
            next: email
        }
        FormTextField {
            id: email
            width: parent.width
            field: form.email
            label: dialog.toHost ? Texts.hosts_emailLabel : Texts.adminInviteEmail
            placeholderText: dialog.toHost ? Texts.hosts_emailHint : ""
            onSubmitted: form.send()
        }
        ErrorBanner {
            width: parent.width
            text: form.error
        }
        FormActions {
            width: parent.width
            text: dialog.toHost ? Texts.hosts_inviteTitle : Texts.adminInviteSend
            busy: form.busy
            onAccepted: form.send()
            onCancelled: dialog.finished(undefined)
        }
    }
}
