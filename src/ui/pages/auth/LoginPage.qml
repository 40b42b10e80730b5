import QtQuick
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AuthPageShell {
    id: page

    title: wide ? "" : Texts.authSignIn

    LoginModel {
        id: model
        providerBusy: providers.running
    }

    Column {
        width: parent.width
        spacing: page.wide ? 20 : 24

        AuthTextField {
            id: userName
            width: parent.width
            focus: true
            enabled: !model.busy
            field: model.userName
            label: Texts.authEmail
            labelIcon: page.wide ? "" : "auth/mail"
            placeholderText: Texts.authEnterEmailOrUsername
            inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoAutoUppercase
            next: password
        }
        AuthTextField {
            id: password
            width: parent.width
            enabled: !model.busy
            field: model.password
            password: true
            label: Texts.authPassword
            labelIcon: page.wide ? "" : "auth/lock"
            placeholderText: Texts.authEnterPassword
            onSubmitted: model.signIn()
        }
        Item {
            width: parent.width
            height: forgot.y + forgot.height

            AppCheckBox {
                id: remember
                anchors.left: parent.left
                anchors.leftMargin: -padding
                enabled: !model.busy
                text: Texts.authRememberMe
                checked: model.remember
                onToggled: model.remember = checked
            }
            AuthLinkButton {
                id: forgot
                readonly property bool fits: remember.width + implicitWidth + 8 <= parent.width
                anchors.right: fits ? parent.right : undefined
                y: fits ? (remember.height - height) / 2 : remember.height + 8
                enabled: !model.busy
                font.weight: Font.Medium
                text: Texts.authForgotPasswordLink
                onClicked: Navigator.push("/forgot-password")
            }
        }
        AuthErrorBanner {
            width: parent.width
            text: model.accountError
        }
        AuthPrimaryButton {
            width: parent.width
            height: page.wide ? 48 : 56
            radius: page.wide ? Theme.radiusCard : 28
            text: Texts.authSignIn
            busy: model.accountBusy
            enabled: !model.busy
            onClicked: model.signIn()
        }
        OAuthProviderButtons {
            id: providers
            width: parent.width
            enabled: !model.accountBusy
        }
    }

    footer: [
        AuthAltActionFooter {
            width: parent.width
            wide: page.wide
            enabled: !model.busy
            question: Texts.authNoAccount
            answer: Texts.authSignUp
            other: Texts.landingJoinAMeeting
            onAnswered: Navigator.push("/register")
            onOtherChosen: Navigator.push("/guest-join")
        },
        AuthVersionLine {}
    ]
}
