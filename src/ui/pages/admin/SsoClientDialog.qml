import QtQuick
import Palvora.Forms
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Adds a client for single sign-on, or changes the one with the id.
AppModal {
    id: dialog

    property var clientId: 0
    property string clientKey
    property string name
    property string allowedIps
    property bool active: true
    property string secretSource
    readonly property bool isNew: clientId === 0

    unsaved: form.unsaved
    title: isNew ? Texts.adminAddClient : Texts.adminEditClient

    SsoClientModel {
        id: form
        clientId: dialog.clientId
        Component.onCompleted: {
            clientKey.setText(dialog.clientKey);
            name.setText(dialog.name);
            allowedIps.setText(dialog.allowedIps);
            active.setValue(dialog.active);
        }
        onFinished: dialog.finished(true)
    }
    Column {
        width: parent.width
        spacing: Theme.spaceL

        FormTextField {
            width: parent.width
            first: dialog.isNew
            enabled: dialog.isNew
            field: form.clientKey
            label: Texts.adminClientKey
            next: nameField
        }
        FormTextField {
            id: nameField
            width: parent.width
            first: !dialog.isNew
            field: form.name
            label: Texts.adminClientName
            next: allowedIpsField
        }
        FormTextField {
            id: allowedIpsField
            width: parent.width
            field: form.allowedIps
            label: Texts.adminAllowedIps
            next: secretField
        }
        FormTextField {
            id: secretField
            width: parent.width
            field: form.secret
            password: true
            label: dialog.isNew ? Texts.adminColSecret : Texts.adminSecretSource(dialog.secretSource)
            helpText: dialog.isNew ? "" : Texts.adminSecretRotateHint
            onSubmitted: form.save()
        }
        FormSwitch {
            width: parent.width
            text: Texts.adminActive
            verticalPadding: 0
            field: form.active
        }
        ErrorBanner {
            width: parent.width
            text: form.error
        }
        FormActions {
            width: parent.width
            text: dialog.isNew ? Texts.adminAddClient : Texts.hosts_save
            busy: form.busy
            onAccepted: form.save()
            onCancelled: dialog.finished(undefined)
        }
    }
}
