import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Texts
import Palvora.Widgets

AppModal {
    id: dialog

    property alias meetingId: video.meetingId

    closable: false
    title: Texts.room_sharedMediaDialogTitle

    ShareVideoModel {
        id: video
        onStarted: dialog.finished(true)
    }
    AppTextField {
        id: field
        width: parent.width
        focus: true
        placeholderText: Texts.room_sharedMediaUrlHint
        errorText: video.errorText
        onAccepted: video.submit(text)
    }
    actions: [
        AppModalSecondaryButton {
            onClicked: dialog.finished(undefined)
        },
        AppModalPrimaryButton {
            busy: video.busy
            text: Texts.room_sharedMediaStart
            onClicked: video.submit(field.text)
        }
    ]
}
