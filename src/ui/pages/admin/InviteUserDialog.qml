import QtQuick
import Palvora.Forms
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppModal {
    id: dialog

    title: Texts.adminInviteUserTitle
    body: Texts.adminInviteHint

    InviteUserModel {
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
            label: Texts.adminInviteName
            next: email
        }
        FormTextField {
            id: email
            width: parent.width
            field: form.email
            label: Texts.adminInviteEmail
            onSubmitted: form.send()
        }
        ErrorBanner {
            width: parent.width
            text: form.error
        }
        FormActions {
            width: parent.width
            text: Texts.adminInviteSend
            busy: form.busy
            onAccepted: form.send()
            onCancelled: dialog.finished(undefined)
        }
    }
}
