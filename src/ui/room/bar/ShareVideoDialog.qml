import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Texts
import Palvora.Theme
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
    FileChoice {
        id: files
        title: Texts.profileChooseFile
        filter: Texts.chat_typeVideo + " (*.mp4 *.m4v *.mov *.webm)"
        onChosen: files => {
            video.choose(files[0]);
            field.text = video.fileName;
            field.forceActiveFocus(Qt.TabFocusReason);
        }
    }
    Column {
        width: parent.width
        spacing: Theme.spaceS

        // For a link, or the name of a chosen file.
        AppTextField {
            id: field
            width: parent.width
            focus: true
            readOnly: video.fileName !== ""
            clearable: readOnly
            placeholderText: Texts.room_sharedMediaUrlHint
            errorText: video.errorText
            onTextEdited: if (readOnly) video.choose("")
            // Enter may still be held from the file window, or be pressed twice there.
            onAccepted: if (!readOnly) video.submit(text)
        }
        AppButton {
            anchors.left: parent.left
            kind: AppButton.Text
            iconName: "upload-simple"
            text: Texts.profileChooseFile
            enabled: !video.busy
            onClicked: files.open(dialog)
        }
    }
    actions: [
        AppModalSecondaryButton {
            onClicked: dialog.finished(undefined)
        },
        AppModalPrimaryButton {
            // One click too many in the file window must not send what nobody has looked at.
            Unasked.matter: video.fileName
            busy: video.busy
            text: Texts.room_sharedMediaStart
            onClicked: video.submit(field.text)
        }
    ]
}
