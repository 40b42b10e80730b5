import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppModal {
    id: dialog

    colors: Theme.dark
    closable: false
    title: Texts.room_leaveConfirmTitle
    body: Texts.room_leaveConfirmMessage
    actions: [
        AppModalSecondaryButton {
            colors: Theme.dark
            text: Texts.room_stayInMeeting
            onClicked: dialog.finished(false)
        },
        AppModalPrimaryButton {
            colors: Theme.dark
            focus: true
            modalKind: AppModalKind.Destructive
            text: Texts.waitingLeave2
            onClicked: dialog.finished(true)
        }
    ]
}
