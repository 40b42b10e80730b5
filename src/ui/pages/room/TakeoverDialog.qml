import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppModal {
    id: dialog

    colors: Theme.dark
    closable: false
    title: Texts.room_alreadyJoinedTitle
    actions: [
        AppModalSecondaryButton {
            colors: Theme.dark
            onClicked: dialog.finished(false)
        },
        AppModalPrimaryButton {
            colors: Theme.dark
            focus: true
            text: Texts.room_alreadyJoinedConfirm
            onClicked: dialog.finished(true)
        }
    ]
}
