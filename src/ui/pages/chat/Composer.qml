import QtQuick
import QtQuick.Templates as T
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Where messages are written.
FocusScope {
    id: area

    required property ComposerModel composer
    required property real maximumHeight
    readonly property bool hasText: input.length > 0 || input.preeditText !== ""

    signal sent()

    function take() {
        input.forceActiveFocus();
    }
    // Words are meant for the text, whatever has the keyboard: a click on a message takes it there.
    function receive(event: var): bool {
        if (event.matches(StandardKey.Undo)) {
            take();
            input.undo();
            return true;
        }
        const pastes = event.matches(StandardKey.Paste);
        const held = event.modifiers & (Qt.ControlModifier | Qt.AltModifier | Qt.MetaModifier);
        if (!pastes && (held || event.text < " " || event.key === Qt.Key_Delete))
            return false;
        take();
        if (!pastes)
            composer.insert(event.text, input.selectionStart, input.selectionEnd);
        else if (!composer.paste())
            input.paste();
        return true;
    }

    implicitHeight: column.implicitHeight + 12
    Keys.onEscapePressed: event => {
        event.accepted = emoji.visible;
        if (emoji.visible)
            take();
        emoji.visible = false;
    }

    Connections {
        target: area.composer
        function onRewritten(text, caret) {
            input.text = text;
            input.cursorPosition = caret;
        }
        function onFocusWanted() {
            area.take();
        }
        function onSent() {
            area.sent();
        }
    }
    Column {
        id: column
        x: 12
        width: parent.width - 24
        spacing: Theme.spaceS

        MentionList {
            width: parent.width
            visible: people.length > 0
            people: area.composer.suggestions
            current: area.composer.suggestion
            onPicked: chatId => area.composer.pickSuggestion(chatId)
        }
        AboutBar {
            width: parent.width
            visible: area.composer.about !== ""
            composer: area.composer
        }
        UploadTray {
            width: parent.width
            visible: area.composer.uploading
            uploads: area.composer.uploads
            caption: area.composer.caption
        }
        Rectangle {
            // The emoji need their place, too.
            readonly property real room: emoji.visible ? emoji.free(y) - emoji.least - column.spacing : 108

            width: parent.width
            height: Math.max(44, Math.min(108, room, input.implicitHeight + 4))
            radius: 22
            color: Theme.surface
            border.width: 1
            border.color: input.activeFocus ? Theme.primary : Theme.border

            Row {
                id: start
                anchors.left: parent.left
                anchors.leftMargin: Theme.spaceXs
                anchors.bottom: parent.bottom
                anchors.bottomMargin: Theme.spaceXs

                AppIconButton {
                    id: faces
                    iconName: emoji.visible ? "keyboard" : "chat/emoji"
                    text: Texts.chat_emoji
                    radius: 18
                    onClicked: {
                        emoji.visible = !emoji.visible;
                        // Keys lead on to the emoji, which a keyboard on the screen would cover.
                        if (!emoji.visible || !(visualFocus || LastInput.finger))
                            area.take();
                    }
                }
                AttachButton {
                    id: attach
                    enabled: !area.composer.uploading && area.composer.about !== "edit"
                    busy: area.composer.uploading
                    conversation: area.composer.conversation
                    onChosen: files => area.composer.attach(files)
                }
            }
            Flickable {
                id: scroll
                anchors.left: start.right
                anchors.right: send.left
                anchors.top: parent.top
                anchors.bottom: parent.bottom
                anchors.margins: Theme.spaceXxs
                clip: true
                boundsBehavior: Flickable.StopAtBounds
                T.ScrollBar.vertical: AppScrollBar {}

                T.TextArea.flickable: TextBox {
                    id: input
                    leftPadding: Theme.spaceSign
                    rightPadding: Theme.spaceSign
                    topPadding: 10
                    bottomPadding: 10
                    placeholderText: area.composer.placeholder
                    oneLineHint: true
                    sends: true

                    // The cursor moves before `text` is the new one.
                    function tell() {
                        const composed = LastInput.isAccent(preeditText) ? "" : preeditText;
                        area.composer.edited(getText(0, length), cursorPosition, composed);
                    }

                    KeyNavigation.tab: area.composer.suggestions.length > 0 ? null : send
                    KeyNavigation.backtab: attach.enabled ? attach : faces
                    Accessible.name: area.composer.placeholder
                    Unasked.matter: activeFocus
                    EmojiFont { document: input.textDocument }
                    onTextChanged: tell()
                    onCursorPositionChanged: tell()
                    onPressed: emoji.visible = false
                    Keys.onPressed: event => {
                        if (event.matches(StandardKey.Paste)) {
                            event.accepted = area.composer.paste();
                        } else if (event.key === Qt.Key_Escape && emoji.visible) {
                            event.accepted = false;  // closes them first
                        } else {
                            event.accepted = area.composer.press(event.key, event.modifiers, selectionStart, selectionEnd);
                        }
                    }
                }
            }
            AppIconButton {
                id: send
                anchors.right: parent.right
                anchors.rightMargin: Theme.spaceXs
                anchors.bottom: parent.bottom
                anchors.bottomMargin: Theme.spaceXs
                iconName: "chat/send"
                iconSize: 18
                padding: 9
                radius: 18
                fill: Theme.primary
                tint: Theme.primaryInk
                text: Texts.chat_send
                onClicked: area.composer.send()
                Keys.onPressed: event => {
                    // Who takes Tab for a column writes on.
                    if (event.key === Qt.Key_Space && input.Unasked.fresh)
                        event.accepted = area.receive(event);
                }
            }
        }
        EmojiPicker {
            id: emoji
            width: parent.width
            height: Math.max(least, Math.min(260, free(y)))
            // For the groups and one row.
            readonly property real least: 78
            function free(from: real): real {
                return area.maximumHeight - 12 - from;
            }
            visible: false
            onPicked: one => area.composer.insert(one, input.selectionStart, input.selectionEnd)
        }
    }
}
