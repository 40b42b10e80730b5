import QtQuick
import Palvora.Forms
import Palvora.Pages.Auth
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Asks for the code that was e-mailed to an address; ends with whether it was right.
Column {
    id: dialog

    property alias email: model.email

    signal finished(var verified)

    width: parent ? parent.width : 0

    EmailVerificationModel {
        id: model
        onLeftToSignIn: dialog.finished(true)
    }

    AppModal {
        visible: !model.verified
        title: Texts.authVerifyEmailTitle
        body: Texts.authVerifyEmailBody
        onFinished: dialog.finished(model.verified)

        FormTextField {
            width: parent.width
            focus: true
            field: model.code
            readOnly: model.busy
            errorText: model.error
            helpText: model.info
            placeholderText: Texts.authOtpHint
            inputMethodHints: Qt.ImhDigitsOnly
            onSubmitted: model.submit()
            Component.onCompleted: forceActiveFocus()
        }
        Flow {
            width: parent.width
            topPadding: Theme.spaceM
            spacing: Theme.spaceSign

            AppText {
                text: Texts.authOtpNotReceived
                soft: true
            }
            AppText {
                visible: model.waiting !== ""
                text: Texts.authOtpResendIn(model.waiting)
                soft: true
            }
            AppLink {
                visible: model.waiting === ""
                enabled: !model.busy
                text: Texts.authOtpResend
                onClicked: model.resend()
            }
        }

        actions: [
            AppModalSecondaryButton {
                onClicked: dialog.finished(model.verified)
            },
            AppModalPrimaryButton {
                text: Texts.authOtpSubmit
                busy: model.busy
                enabled: model.code.text !== ""
                onClicked: model.submit()
            }
        ]
    }
    AppModal {
        visible: model.verified
        heroIcon: "modal/success"
        title: Texts.authEmailVerifiedTitle
        body: Texts.authEmailVerifiedBody
        onFinished: dialog.finished(true)

        actions: AppModalPrimaryButton {
            text: Texts.commonOk
            onVisibleChanged: if (visible) forceActiveFocus()
            onClicked: dialog.finished(true)
        }
    }
}
