import QtQuick
import Palvora.Forms
import Palvora.Pages.Hosts
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppModal {
    id: dialog

    title: Texts.hosts_inviteTitle

    InviteHostModel {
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
            label: Texts.hosts_fullName
            placeholderText: Texts.hosts_fullNameHint
            next: email
        }
        FormTextField {
            id: email
            width: parent.width
            field: form.email
            label: Texts.hosts_emailLabel
            placeholderText: Texts.hosts_emailHint
            onSubmitted: form.send()
        }
        ErrorBanner {
            width: parent.width
            text: form.error
        }
        FormActions {
            width: parent.width
            text: Texts.hosts_inviteTitle
            busy: form.busy
            onAccepted: form.send()
            onCancelled: dialog.finished(undefined)
        }
    }
}
