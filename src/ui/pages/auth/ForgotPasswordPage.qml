import QtQuick
import Palvora.Forms
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

FormPage {
    id: page

    title: model.done ? Texts.authCheckYourEmail : Texts.authForgotPasswordTitle
    onSubmitted: model.done ? back() : model.send()
    Keys.onEscapePressed: if (!model.busy) back()

    function back() {
        if (Navigator.canGoBack)
            Navigator.back();
        else
            Navigator.go("/login");
    }

    ForgotPasswordModel { id: model }

    Column {
        width: parent.width
        spacing: Theme.spaceLl

        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(parent.width, 320)
            bottomPadding: Theme.spaceM
            text: model.done ? Texts.authResetInstructionsSent(model.email.text) : Texts.authForgotPasswordSubtitle
            soft: true
            lineHeight: Theme.lineHeight
            horizontalAlignment: Text.AlignHCenter
        }
        FormTextField {
            width: parent.width
            visible: !model.done
            focus: true
            enabled: !model.busy
            field: model.email
            label: Texts.authEmail
            labelIcon: page.wide ? "" : "auth/mail"
            placeholderText: Texts.authEmailHint
            inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoAutoUppercase
            onSubmitted: model.send()
        }
        ErrorBanner {
            width: parent.width
            text: model.error
        }
        FormActions {
            width: parent.width
            text: model.done ? Texts.authBackToLogin : Texts.authSendResetLink
            busy: model.busy
            cancellable: !model.done
            onAccepted: page.submitted()
            onCancelled: page.back()
        }
    }
}
