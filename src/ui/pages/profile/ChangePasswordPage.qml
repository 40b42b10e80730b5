import QtQuick
import Palvora.Forms
import Palvora.Navigation
import Palvora.Pages.Profile
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

ProfileForm {
    id: page

    title: model.first ? Texts.profileSetPassword : Texts.profileChangePassword
    closable: !model.mandatory
    unsaved: model.unsaved

    ChangePasswordModel {
        id: model
        // The page before a mandatory one is that page again.
        onFinished: model.mandatory ? Navigator.go("/home") : page.leave()
    }

    onSubmitted: model.save()

    form: Column {
        width: parent ? parent.width : 0
        spacing: Theme.spaceL

        AppText {
            width: parent.width
            visible: model.mandatory
            text: Texts.profileSetPasswordRequired
            soft: true
            lineHeight: Theme.lineHeight
            horizontalAlignment: Text.AlignHCenter
        }
        FormTextField {
            width: parent.width
            visible: model.first
            focus: model.first
            enabled: !model.busy
            field: model.userName
            label: Texts.authUsername
            placeholderText: Texts.authUsernameHint
            next: password
        }
        FormTextField {
            width: parent.width
            visible: !model.first
            focus: !model.first
            enabled: !model.busy
            field: model.current
            password: true
            label: Texts.profileCurrentPassword
            next: password
        }
        FormTextField {
            id: password
            width: parent.width
            enabled: !model.busy
            field: model.password
            password: true
            label: Texts.profileNewPassword
            placeholderText: Texts.authPasswordCreateHint
            next: repeated
        }
        FormTextField {
            id: repeated
            width: parent.width
            enabled: !model.busy
            field: model.repeated
            password: true
            label: Texts.profileConfirmPassword
            onSubmitted: model.save()
        }
        ErrorBanner {
            width: parent.width
            text: model.error
        }
        Item { width: 1; height: 1 }
        FormActions {
            width: parent.width
            busy: model.busy
            text: page.title
            cancelText: model.mandatory ? Texts.profileLogout : Texts.commonCancel
            onAccepted: model.save()
            onCancelled: model.mandatory ? model.logout() : page.leave()
        }
    }
}
