import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Chooses pictures or any files.
AnchoredMenuButton {
    id: button

    property bool busy: false

    signal chosen(var files)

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
        active: false
        source: "FilesDialog.qml"
    }
    Connections {
        target: dialog.item
        function onAccepted() {
            button.chosen(dialog.item.selectedFiles);
        }
    }
}
