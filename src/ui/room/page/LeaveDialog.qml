import Palvora.Texts
import Palvora.Widgets

AppModal {
    id: dialog

    closable: false
    title: Texts.room_leaveConfirmTitle
    body: Texts.room_leaveConfirmMessage
    actions: [
        AppModalSecondaryButton {
            focus: true
            text: Texts.room_stayInMeeting
            onClicked: dialog.finished(false)
        },
        AppModalPrimaryButton {
            modalKind: AppModalKind.Destructive
            text: Texts.waitingLeave2
            onClicked: dialog.finished(true)
        }
    ]
}
