import QtQuick
import Palvora.Widgets

// A question with a yes and a cancel.
AppModal {
    id: confirm

    property string confirmLabel
    property int kind: AppModalKind.Info

    actions: [
        AppModalSecondaryButton {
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
