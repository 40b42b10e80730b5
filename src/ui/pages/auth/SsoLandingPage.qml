import QtQuick
import Palvora.Forms
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

FormPage {
    id: page

    property alias ticket: model.ticket

    title: Texts.ssoSigningIn
    titled: false
    logo: false
    framed: false
    maximumWidth: 400

    SsoLandingModel { id: model }

    Column {
        width: parent.width
        spacing: Theme.spaceXl
        visible: !model.failed

        Spinner {
            anchors.horizontalCenter: parent.horizontalCenter
        }
        AppText {
            width: parent.width
            text: Texts.ssoSigningIn
            font.pixelSize: Theme.labelSize
            horizontalAlignment: Text.AlignHCenter
        }
    }
    FormNotice {
        visible: model.failed
        iconName: "auth/lock"
        tint: Theme.error
        title: Texts.ssoFailedTitle
        text: model.hasTicket ? Texts.ssoFailedMessage : Texts.ssoInvalidLink
        action: Texts.ssoGoToLogin
        onChosen: Navigator.go("/login")
    }
}
