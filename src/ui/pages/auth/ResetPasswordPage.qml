import QtQuick
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AuthPageShell {
    id: page

    property alias token: model.token

    logo: false
    framed: false
    maximumWidth: 400

    ResetPasswordModel { id: model }

    Spinner {
        anchors.horizontalCenter: parent.horizontalCenter
        visible: model.stage === ResetPasswordModel.Checking
    }
    Column {
        width: parent.width
        spacing: 16
        visible: model.stage === ResetPasswordModel.Choosing

        AuthIntro {
            iconName: "lock-key"
            title: Texts.auth_resetPasswordTitle
            text: Texts.auth_resetPasswordSubtitle
        }
        AuthTextField {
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
        AuthTextField {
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
        AuthErrorBanner {
            width: parent.width
            text: model.accountError
        }
        Item { width: 1; height: 1 }
        AuthPrimaryButton {
            width: parent.width
            height: 48
            text: Texts.auth_resetPasswordTitle
            busy: model.busy
            onClicked: model.reset()
        }
    }
    AuthNotice {
        visible: model.stage === ResetPasswordModel.Done
        iconName: "check-circle"
        tint: Theme.success
        text: Texts.auth_resetPasswordSuccess
        action: Texts.authBackToLogin
        onChosen: Navigator.go("/login")
    }
    AuthNotice {
        visible: model.stage === ResetPasswordModel.Invalid
        iconName: "link-break"
        tint: Theme.error
        text: Texts.auth_resetPasswordInvalid
        action: Texts.authSendResetLink
        onChosen: Navigator.go("/forgot-password")
    }
}
