import QtQuick
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What was pasted or dropped, before it is sent. Whoever writes on meanwhile writes in the draft,
// which goes along, or stays where it is.
AppModal {
    id: dialog

    property string picture
    property string meetingId
    property string conversation

    Component.onCompleted: {
        draft.open(meetingId, conversation);
        said.before = said.text;
        // Whoever believes to have pasted words presses Enter at once.
        Unasked.begin();
        said.input.Unasked.begin();
        // Unseen, the field would write into the message that is being corrected.
        (draft.about === "edit" ? send : said).focus = true;
    }
    actions: [
        AppModalSecondaryButton {
            // Who takes Tab for a column writes on.
            Keys.onSpacePressed: event => {
                event.accepted = said.visible && said.tooEarly;
                if (event.accepted)
                    said.write(" ");
            }
            onClicked: dialog.finished(false)
        },
        AppModalPrimaryButton {
            id: send
            text: Texts.chat_send
            // Whoever writes words all the same does not send it with their first space.
            Keys.onSpacePressed: event => event.accepted = !said.visible
            onClicked: dialog.finished(true)
        }
    ]

    ComposerModel {
        id: draft
        onRewritten: (text, caret) => {
            said.text = text;
            said.input.cursorPosition = caret;
        }
    }
    Column {
        width: parent.width
        spacing: Theme.spaceM

        Image {
            width: parent.width
            height: Math.min(200, Window.height / 4)
            visible: status !== Image.Null && status !== Image.Error
            source: dialog.picture
            sourceSize: Qt.size(480, 480)
            fillMode: Image.PreserveAspectFit
            asynchronous: true
            autoTransform: true
        }
        AppTextArea {
            id: said

            readonly property bool tooEarly: input.Unasked.fresh
            // Whoever has written here and presses Enter again has seen that nothing was sent.
            property string before
            property bool hasWaited: false

            function write(more: string) {
                input.forceActiveFocus();
                draft.insert(more, input.selectionStart, input.selectionEnd);
            }

            width: parent.width
            minimumHeight: 0
            maximumHeight: 120
            visible: draft.about !== "edit"
            placeholderText: draft.placeholder
            input.oneLineHint: true
            input.sends: true
            onTextChanged: {
                draft.edited(text, input.cursorPosition);
                hasWaited = false;
                input.Unasked.begin();
            }
            onKeyPressed: event => {
                const isEnter = event.key === Qt.Key_Return || event.key === Qt.Key_Enter;
                // Pasted once more, files would become words.
                event.accepted = isEnter || (event.matches(StandardKey.Paste) && draft.pastesFiles());
                if (!isEnter)
                    return;
                if (event.modifiers & ~Qt.KeypadModifier)
                    write("\n");
                else if (hasWaited || !tooEarly)
                    dialog.finished(true);
                else
                    hasWaited = text !== before;
            }
            EmojiFont { document: said.input.textDocument }
        }
    }
}
