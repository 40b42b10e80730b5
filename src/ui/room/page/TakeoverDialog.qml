import Palvora.Texts
import Palvora.Widgets

AppModal {
    id: dialog

    closable: false
    unasked: true
    title: Texts.room_alreadyJoinedTitle
    actions: [
        AppModalSecondaryButton {
            onClicked: dialog.finished(false)
        },
        AppModalPrimaryButton {
            focus: true
            text: Texts.room_alreadyJoinedConfirm
            onClicked: dialog.finished(true)
        }
    ]
}
