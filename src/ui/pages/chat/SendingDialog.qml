import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What was pasted or dropped, before it is sent.
AppModal {
    id: dialog

    property string picture
    property string words

    Accessible.description: body + "\n" + words
    actions: [
        AppModalSecondaryButton {
            onClicked: dialog.finished(false)
        },
        AppModalPrimaryButton {
            text: Texts.chat_send
            onClicked: dialog.finished(true)
            // Whoever believes to have pasted words presses Enter at once, or writes on.
            Component.onCompleted: Unasked.begin()
            Keys.onPressed: event => {
                if (event.text < " ")
                    return;
                event.accepted = true;
                Unasked.begin();
            }
        }
    ]

    Column {
        width: parent.width
        spacing: Theme.spaceM

        Image {
            width: parent.width
            height: 200
            visible: status !== Image.Null && status !== Image.Error
            source: dialog.picture
            sourceSize: Qt.size(480, 480)
            fillMode: Image.PreserveAspectFit
            asynchronous: true
            autoTransform: true
        }
        AppText {
            width: parent.width
            visible: text !== ""
            text: dialog.words
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
