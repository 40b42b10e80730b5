import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Chooses pictures or any files.
AnchoredMenuButton {
    id: button

    property bool busy: false
    property string conversation

    signal chosen(var files)

    // Files for one conversation must not go to another, whichever of them he has in mind.
    onConversationChanged: choice.close()

    iconName: "chat/paperclip"
    text: Texts.chat_attach
    radius: 18
    tint: busy ? "transparent" : Theme.textSoft
    entries: [
        { value: "photo", text: Texts.chat_photo, icon: "image" },
        { value: "file", text: Texts.chat_file, icon: "file" }
    ]
    onSelected: value => {
        choice.filter = value === "photo" ? PhotoFiles.filter(["heic"]) : "";
        choice.open(button);
    }

    Spinner {
        anchors.centerIn: parent
        size: 18
        color: Theme.primary
        visible: button.busy
    }
    FileChoice {
        id: choice
        title: Texts.chat_attach
        several: true
        onChosen: files => button.chosen(files)
    }
}
