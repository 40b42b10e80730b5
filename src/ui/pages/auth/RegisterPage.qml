import QtQuick
import Palvora.Forms
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Widgets

FormPage {
    id: page

    title: Texts.authCreateAccount
    onSubmitted: model.createAccount()
    // The key may have been meant for something else.
    Keys.onEscapePressed: if (!model.busy) Modals.leave(typed, () => cancel())

    readonly property bool typed: [model.name, model.organization, model.email, model.password].some(field => field.text !== "")

    function cancel() {
        if (Navigator.canGoBack)
            Navigator.back();
        else
            Navigator.go("/login");
    }

    // Wide pages name a field inside it, narrow ones above it.
    component Field: FormTextField {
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
        ErrorBanner {
            width: parent.width
            text: model.accountError
        }
        Item { width: 1; height: 1; visible: page.wide }
        FormActions {
            width: parent.width
            flat: true
            text: Texts.authCreateAccount
            busy: model.busy
            onAccepted: model.createAccount()
            onCancelled: page.cancel()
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
        FormFooter {
            width: parent.width
            enabled: !model.busy
            question: Texts.authAlreadyHaveAccount
            answer: Texts.authSignIn
            other: Texts.landingJoinAMeeting
            onAnswered: page.cancel()
            onOtherChosen: Navigator.push("/guest-join")
        },
        VersionLine {}
    ]
}
