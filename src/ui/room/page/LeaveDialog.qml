import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppModal {
    id: dialog

    closable: false
    title: Texts.room_leaveConfirmTitle
    body: Texts.room_leaveConfirmMessage
    actions: [
        AppModalSecondaryButton {
            text: Texts.room_stayInMeeting
            onClicked: dialog.finished(false)
        },
        AppModalPrimaryButton {
            focus: true
            modalKind: AppModalKind.Destructive
            text: Texts.waitingLeave2
            onClicked: dialog.finished(true)
        }
    ]
}
