import QtQuick
import Palvora.ScreenShare
import Palvora.Texts
import Palvora.Widgets

// Stands here while the desktop's own dialog asks what to share, and says why it does not.
AppModal {
    id: dialog

    title: desktop.problem === "" ? Texts.room_shareAskedByDesktop : Texts.room_unableToStartScreenShare
    // A reason that nobody knows is no more than the title says.
    body: desktop.problem === "" ? Texts.room_shareAskedByDesktopBody : desktop.problem === title ? "" : desktop.problem
    closable: false
    actions: [
        AppModalSecondaryButton {
            focus: true
            text: desktop.problem === "" ? Texts.commonCancel : Texts.commonClose
            onClicked: dialog.finished(undefined)
        },
        AppModalPrimaryButton {
            text: Texts.commonRetry
            busy: desktop.problem === ""
            onClicked: desktop.ask()
        }
    ]

    DesktopChoiceModel {
        id: desktop
        onAnswered: answer => dialog.finished(answer)
    }
}
