import Palvora.Texts
import Palvora.Widgets

// Comes by itself, perhaps while somebody types: the button does not have the keyboard yet.
AppModal {
    id: dialog

    required property bool accountDisabled
    required property bool tokenUnusable

    title: accountDisabled ? Texts.session_disabledTitle : Texts.session_endedTitle
    body: accountDisabled ? Texts.session_disabledBody
        : tokenUnusable ? Texts.session_endedBodyInvalid : Texts.session_endedBody
    closable: false
    actions: [
        AppModalPrimaryButton {
            text: Texts.commonOk
            onClicked: dialog.finished(true)
        }
    ]
}
