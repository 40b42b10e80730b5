import QtQuick
import Palvora.Forms
import Palvora.Pages.Hosts
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppModal {
    id: dialog

    property alias userId: form.userId
    property alias email: form.email
    property string name
    property bool active
    property bool own  // nobody blocks himself

    title: Texts.hosts_editTitle
    unsaved: form.unsaved
    body: email

    EditHostModel {
        id: form
        Component.onCompleted: {
            name.setText(dialog.name);
            active.setValue(dialog.active);
            remember();
        }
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
            onSubmitted: form.save()
        }
        FormRadios {
            width: parent.width
            visible: !dialog.own
            text: Texts.hosts_colStatus
            field: form.active
            options: [
                { value: true, text: Texts.adminActive },
                { value: false, text: Texts.hosts_statusBlocked }
            ]
        }
        AppButton {
            width: parent.width
            kind: AppButton.Neutral
            compact: true
            iconName: "key"
            text: Texts.hosts_sendReset
            focusPolicy: Qt.TabFocus  // Enter after a click is meant for the form, not for a second message
            onClicked: form.sendReset()
        }
        AppText {
            width: parent.width
            text: Texts.hosts_resetHint
            soft: true
            font.pixelSize: Theme.smallSize
        }
        ErrorBanner {
            width: parent.width
            text: form.error
        }
        FormActions {
            width: parent.width
            text: Texts.hosts_save
            busy: form.busy
            onAccepted: form.save()
            onCancelled: dialog.finished(undefined)
        }
    }
}
