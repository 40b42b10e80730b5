import QtQuick
import Palvora.Texts
import Palvora.Widgets

// A question with a yes and a cancel.
AppModal {
    id: confirm

    property string confirmLabel
    property string cancelLabel: Texts.commonCancel
    property int kind: AppModalKind.Info
    readonly property bool careful: kind === AppModalKind.Destructive || kind === AppModalKind.Warning

    actions: [
        AppModalSecondaryButton {
            text: confirm.cancelLabel
            focus: confirm.careful
            onClicked: confirm.finished(false)
        },
        AppModalPrimaryButton {
            focus: !confirm.careful
            text: confirm.confirmLabel
            modalKind: confirm.kind
            onClicked: confirm.finished(true)
        }
    ]
}
