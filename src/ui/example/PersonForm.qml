import QtQuick
import Palvora.Example
import Palvora.Forms
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppModal {
    id: dialog

    title: Texts.contactAddContact
    unsaved: form.unsaved

    PersonFormModel {
        id: form
        onFinished: dialog.finished(undefined)
    }
    Column {
        width: parent.width
        spacing: Theme.spaceL

        FormTextField {
            width: parent.width
            first: true
            field: form.name
            label: Texts.contactNameLabel
            next: email
        }
        FormTextField {
            id: email
            width: parent.width
            field: form.email
            label: Texts.contactEmailLabel
            onSubmitted: form.save()
        }
        ErrorBanner {
            width: parent.width
            text: form.error
        }
        FormActions {
            width: parent.width
            text: Texts.contactAddContact
            busy: form.busy
            onAccepted: form.save()
            onCancelled: dialog.finished(undefined)
        }
    }
}
