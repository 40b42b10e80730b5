import QtQuick
import Palvora.Texts
import Palvora.Widgets

// A question with a yes and a cancel.
AppModal {
    id: confirm

    property string confirmLabel
    property string cancelLabel: Texts.commonCancel
    property int kind: AppModalKind.Info

    actions: [
        AppModalSecondaryButton {
            text: confirm.cancelLabel
            focus: confirm.kind === AppModalKind.Destructive
            onClicked: confirm.finished(false)
        },
        AppModalPrimaryButton {
            focus: confirm.kind !== AppModalKind.Destructive
            text: confirm.confirmLabel
            modalKind: confirm.kind
            onClicked: confirm.finished(true)
        }
    ]
}
