import QtQuick
import Palvora.Texts
import Palvora.Widgets

// Something to know, with one button that closes it.
AppModal {
    id: notice

    property string closeLabel: Texts.commonClose

    actions: [
        AppButton {
            focus: true
            kind: AppButton.Text
            text: notice.closeLabel
            onClicked: notice.finished(true)
        }
    ]
}
