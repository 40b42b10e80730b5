import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Chooses pictures or any files.
AnchoredMenuButton {
    id: button

    property bool busy: false
    property string conversation

    // The conversation is the one that was open when the choice began.
    signal chosen(var files, string conversation)

    iconName: "chat/paperclip"
    text: Texts.chat_attach
    radius: 18
    tint: busy ? "transparent" : Theme.textSoft
    entries: [
        { value: "photo", text: Texts.chat_photo, icon: "image" },
        { value: "file", text: Texts.chat_file, icon: "file" }
    ]
    onSelected: value => {
        dialog.active = true;
        dialog.item.pictures = value === "photo";
        dialog.conversation = conversation;
        dialog.item.open();
    }

    Spinner {
        anchors.centerIn: parent
        size: 18
        color: Theme.primary
        visible: button.busy
    }
    // The desktop's own dialog is large, so it comes when it is first asked for.
    Loader {
        id: dialog
        property string conversation
        active: false
        source: "FilesDialog.qml"
    }
    Connections {
        target: dialog.item
        function onAccepted() {
            button.chosen(dialog.item.selectedFiles, dialog.conversation);
        }
    }
}
