import QtQuick
import Palvora.Pages.Room
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppModal {
    id: dialog

    property alias meetingId: model.meetingId

    colors: Theme.dark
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
        colors: Theme.dark
        enabled: !model.busy
        placeholderText: Texts.meeting_passwordFieldHint
        errorText: model.errorText
        onAccepted: model.submit(text)
    }
    actions: [
        AppModalSecondaryButton {
            colors: Theme.dark
            enabled: !model.busy
            onClicked: dialog.finished(undefined)
        },
        AppModalPrimaryButton {
            colors: Theme.dark
            busy: model.busy
            text: Texts.home_join
            onClicked: model.submit(field.text)
        }
    ]
}
