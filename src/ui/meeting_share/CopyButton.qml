import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Turns into a green check for a moment once it has copied.
AppIconButton {
    id: control

    // What it copies, for those who do not see what it stands beside.
    required property string label

    iconName: copied.running ? "check" : "meetings/qr_copy"
    iconSize: 18
    tint: copied.running ? Theme.success : Theme.text
    text: copied.running ? Texts.commonCopied : Texts.chat_copy
    Accessible.description: label
    onClicked: copied.start()

    Timer {
        id: copied
        interval: 2000
    }
}
