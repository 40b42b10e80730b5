import QtQuick
import Palvora.Texts
import Palvora.Widgets

// Something to know, with one button that closes it. The button does not have the keyboard yet: a
// notice may come in the middle of what somebody types.
AppModal {
    id: notice

    property string closeLabel: Texts.commonClose

    actions: [
        AppButton {
            kind: AppButton.Text
            text: notice.closeLabel
            onClicked: notice.finished(true)
        }
    ]
}
