import QtQuick
import Palvora.Forms
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

FormPage {
    id: page

    property alias token: model.token

    title: Texts.auth_resetPasswordTitle
    titled: false
    logo: false
    framed: false
    maximumWidth: 400
    onSubmitted: model.reset()

    ResetPasswordModel { id: model }

    Spinner {
        anchors.horizontalCenter: parent.horizontalCenter
        visible: model.stage === ResetPasswordModel.Checking
    }
    Column {
        width: parent.width
        spacing: Theme.spaceL
        visible: model.stage === ResetPasswordModel.Choosing

        FormIntro {
            iconName: "lock-key"
            title: Texts.auth_resetPasswordTitle
            text: Texts.auth_resetPasswordSubtitle
        }
        FormTextField {
            width: parent.width
            first: true
            enabled: !model.busy
            field: model.password
            password: true
            label: Texts.profileNewPassword
            placeholderText: Texts.authPasswordCreateHint
            iconName: "auth/lock"
            next: repeated
        }
        FormTextField {
            id: repeated
            width: parent.width
            enabled: !model.busy
            field: model.repeated
            password: true
            label: Texts.profileConfirmPassword
            placeholderText: Texts.authConfirmPasswordHint
            iconName: "auth/lock"
            onSubmitted: model.reset()
        }
        ErrorBanner {
            width: parent.width
            text: model.error
        }
        Item { width: 1; height: 1 }
        FormButton {
            width: parent.width
            text: Texts.auth_resetPasswordTitle
            busy: model.busy
            onClicked: model.reset()
        }
        // A link that was used up meanwhile is refused here.
        AppLink {
            anchors.horizontalCenter: parent.horizontalCenter
            enabled: !model.busy
            text: Texts.authBackToLogin
            onClicked: Navigator.go("/login")
        }
    }
    FormNotice {
        visible: model.stage === ResetPasswordModel.Done
        iconName: "check-circle"
        tint: Theme.success
        text: Texts.auth_resetPasswordSuccess
        action: Texts.authBackToLogin
        onChosen: Navigator.go("/login")
    }
    FormNotice {
        visible: model.stage === ResetPasswordModel.Invalid
        iconName: "link-break"
        tint: Theme.error
        text: Texts.auth_resetPasswordInvalid
        action: Texts.authSendResetLink
        onChosen: Navigator.go("/forgot-password")
    }
}
