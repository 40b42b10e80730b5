import QtQuick
import Palvora.Forms
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Widgets

FormPage {
    id: page

    title: Texts.authSignIn
    titled: !wide
    onSubmitted: model.signIn()

    LoginModel {
        id: model
        providerBusy: providers.running
    }

    Column {
        width: parent.width
        spacing: !page.wide ? 24 : page.low ? 16 : 20

        FormTextField {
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
        FormTextField {
            id: password
            width: parent.width
            enabled: !model.busy
            field: model.password
            password: true
            revealable: model.passwordTyped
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
            AppLink {
                id: forgot
                readonly property bool fits: remember.width + implicitWidth + 8 <= parent.width
                anchors.right: fits ? parent.right : undefined
                y: fits ? (remember.height - height) / 2 : remember.height + 8
                enabled: !model.busy
                text: Texts.authForgotPasswordLink
                onClicked: Navigator.push("/forgot-password")
            }
        }
        ErrorBanner {
            width: parent.width
            text: model.accountError
        }
        FormButton {
            width: parent.width
            implicitHeight: page.wide ? 48 : 56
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
        FormFooter {
            width: parent.width
            enabled: !model.busy
            question: Texts.authNoAccount
            answer: Texts.authSignUp
            other: Texts.landingJoinAMeeting
            onAnswered: Navigator.push("/register")
            onOtherChosen: Navigator.push("/guest-join")
        },
        VersionLine {}
    ]
}
