import QtQuick
import Palvora.Pages.Contacts
import Palvora.Texts
import Palvora.Widgets

AppModal {
    id: dialog

    property alias contactId: form.contactId

    title: form.editing ? Texts.contactEditContact : Texts.contactAddContact
    unsaved: form.unsaved

    ContactForm {
        id: form
        onFinished: dialog.finished(true)
        onCancelled: dialog.finished(undefined)
    }
}
