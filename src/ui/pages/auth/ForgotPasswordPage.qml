import QtQuick
import QtQuick.Layouts
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AuthPageShell {
    id: page

    title: model.sent ? Texts.authCheckYourEmail : Texts.authForgotPasswordTitle

    function back() {
        if (Navigator.canGoBack)
            Navigator.back();
        else
            Navigator.go("/login");
    }

    ForgotPasswordModel { id: model }

    Column {
        width: parent.width
        spacing: 20

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(parent.width, 320)
            bottomPadding: 12
            text: model.sent ? Texts.authResetInstructionsSent(model.email.text) : Texts.authForgotPasswordSubtitle
            soft: true
            lineHeight: Theme.lineHeight
            horizontalAlignment: Text.AlignHCenter
        }
        AuthTextField {
            width: parent.width
            visible: !model.sent
            focus: true
            enabled: !model.busy
            field: model.email
            label: Texts.authEmail
            labelIcon: page.wide ? "" : "auth/mail"
            placeholderText: Texts.authEmailHint
            inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoAutoUppercase
            onSubmitted: model.send()
        }
        AuthErrorBanner {
            width: parent.width
            text: model.sent ? "" : model.accountError
        }
        AuthActions {
            width: parent.width
            wide: page.wide
            columnSpacing: 20

            AuthPrimaryButton {
                Layout.fillWidth: true
                Layout.preferredWidth: 216
                Layout.preferredHeight: page.wide ? 48 : 52
                radius: page.wide ? Theme.radiusCard : 26
                text: model.sent ? Texts.authBackToLogin : Texts.authSendResetLink
                busy: model.busy
                onClicked: model.sent ? page.back() : model.send()
            }
            AuthOutlineButton {
                Layout.fillWidth: true
                Layout.preferredWidth: 184
                Layout.preferredHeight: page.wide ? 48 : 52
                visible: !model.sent
                radius: page.wide ? Theme.radiusCard : 26
                enabled: !model.busy
                text: Texts.commonCancel
                onClicked: page.back()
            }
        }
    }
}
