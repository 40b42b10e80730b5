import QtQuick
import Palvora.Pages.Room
import Palvora.Texts
import Palvora.Widgets

AppModal {
    id: dialog

    property alias meetingId: model.meetingId

    closable: false
    title: Texts.meeting_passwordFieldLabel

    PasscodeModel {
        id: model
        onAccepted: passcode => dialog.finished(passcode)
    }
    AppTextField {
        id: field
        width: parent.width
        focus: true
        password: true
        enabled: !model.busy
        placeholderText: Texts.meeting_passwordFieldHint
        errorText: model.errorText
        onAccepted: model.submit(text)
    }
    actions: [
        AppModalSecondaryButton {
            enabled: !model.busy
            onClicked: dialog.finished(undefined)
        },
        AppModalPrimaryButton {
            busy: model.busy
            text: Texts.home_join
            onClicked: model.submit(field.text)
        }
    ]
}
