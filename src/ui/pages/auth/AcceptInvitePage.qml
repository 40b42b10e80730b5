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

    title: Texts.acceptInviteTitle
    titled: false
    logo: false
    framed: false
    maximumWidth: 400
    onSubmitted: model.createAccount()

    AcceptInviteModel { id: model }

    Spinner {
        anchors.horizontalCenter: parent.horizontalCenter
        visible: model.stage === AcceptInviteModel.Loading
    }
    Column {
        width: parent.width
        spacing: Theme.spaceL
        visible: model.stage === AcceptInviteModel.Creating

        FormIntro {
            iconName: "envelope-simple-open"
            title: Texts.acceptInviteTitle
            text: Texts.acceptInviteSubtitle

            AppText {
                width: parent.width
                visible: model.invitedEmail !== ""
                text: Texts.acceptInviteInvitedAs(model.invitedEmail)
                soft: true
                font.weight: Font.DemiBold
                horizontalAlignment: Text.AlignHCenter
            }
        }
        FormTextField {
            width: parent.width
            first: true
            enabled: !model.busy
            field: model.userName
            label: Texts.authUsername
            placeholderText: Texts.authUsernameHint
            iconName: "auth/name"
            next: password
        }
        FormTextField {
            id: password
            width: parent.width
            enabled: !model.busy
            field: model.password
            password: true
            label: Texts.authPassword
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
            label: Texts.authConfirmPassword
            placeholderText: Texts.authConfirmPasswordHint
            iconName: "auth/lock"
            onSubmitted: model.createAccount()
        }
        ErrorBanner {
            width: parent.width
            text: model.error
        }
        Item { width: 1; height: 1 }
        FormButton {
            width: parent.width
            text: Texts.acceptInviteCreate
            busy: model.busy
            onClicked: model.createAccount()
        }
    }
    FormNotice {
        visible: model.stage === AcceptInviteModel.Done
        iconName: "check-circle"
        tint: Theme.success
        text: Texts.acceptInviteSuccess
        action: Texts.authBackToLogin
        onChosen: Navigator.go("/login")
    }
    FormNotice {
        visible: model.stage === AcceptInviteModel.Invalid
        iconName: "link-break"
        tint: Theme.error
        text: Texts.acceptInviteInvalid
        action: Texts.authBackToLogin
        onChosen: Navigator.go("/login")
    }
}
