import Palvora.Texts
import Palvora.Widgets

AppModal {
    id: dialog

    required property bool accountDisabled
    required property bool accountDeleted
    required property bool tokenUnusable

    title: accountDisabled ? Texts.session_disabledTitle : Texts.session_endedTitle
    body: accountDisabled ? Texts.session_disabledBody
        : accountDeleted ? Texts.deleteAccountScheduled
        : tokenUnusable ? Texts.session_endedBodyInvalid : Texts.session_endedBody
    closable: false
    unasked: true
    actions: [
        AppModalPrimaryButton {
            focus: true
            text: Texts.commonOk
            onClicked: dialog.finished(true)
        }
    ]
}
