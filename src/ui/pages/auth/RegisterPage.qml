import QtQuick
import QtQuick.Layouts
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme

AuthPageShell {
    id: page

    title: Texts.authCreateAccount

    function cancel() {
        if (Navigator.canGoBack)
            Navigator.back();
        else
            Navigator.go("/login");
    }

    // Wide pages name a field inside it, narrow ones above it.
    component Field: AuthTextField {
        required property string name
        required property string icon
        property string hint: name

        width: parent.width
        enabled: !model.busy
        label: page.wide ? "" : name
        labelIcon: page.wide ? "" : icon
        iconName: page.wide ? icon : ""
        placeholderText: page.wide ? name : hint
    }

    RegisterModel {
        id: model
        wide: page.wide
        providerBusy: providers.running
    }

    Column {
        width: parent.width
        spacing: page.wide ? 12 : 20

        Field {
            focus: true
            field: model.name
            name: Texts.adminInviteName
            hint: Texts.authFullNameHint
            icon: "auth/name"
            next: organization
        }
        Field {
            id: organization
            field: model.organization
            name: Texts.authCompanyName
            icon: "auth/organization"
            next: email
        }
        Field {
            id: email
            field: model.email
            name: Texts.authEmail
            icon: "auth/mail"
            inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoAutoUppercase
            next: password
        }
        Field {
            id: password
            field: model.password
            password: true
            name: Texts.authPassword
            icon: "auth/lock"
            next: repeated
        }
        Field {
            id: repeated
            field: model.repeated
            password: true
            name: Texts.authConfirmPassword
            icon: "auth/lock"
            onSubmitted: model.createAccount()
        }
        AuthErrorBanner {
            width: parent.width
            text: model.accountError
        }
        Item { width: 1; height: 1; visible: page.wide }
        AuthActions {
            width: parent.width
            wide: page.wide

            AuthPrimaryButton {
                Layout.fillWidth: true
                Layout.preferredWidth: 200
                Layout.preferredHeight: page.wide ? 48 : 52
                radius: page.wide ? Theme.radiusCard : 26
                text: Texts.authCreateAccount
                busy: model.busy
                onClicked: model.createAccount()
            }
            AuthOutlineButton {
                Layout.fillWidth: true
                Layout.preferredWidth: 200
                Layout.preferredHeight: page.wide ? 48 : 52
                radius: page.wide ? Theme.radiusCard : 26
                enabled: !model.busy
                text: Texts.commonCancel
                onClicked: page.cancel()
            }
        }
        Item {
            width: 1
            height: 1
            visible: page.wide && providers.visible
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
            question: Texts.authAlreadyHaveAccount
            answer: Texts.authSignIn
            other: Texts.landingJoinAMeeting
            onAnswered: page.cancel()
            onOtherChosen: Navigator.push("/guest-join")
        },
        AuthVersionLine {}
    ]
}
