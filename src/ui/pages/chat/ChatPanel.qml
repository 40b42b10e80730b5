import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The chat of one meeting. It fills the place it is given: a column beside the stage or a whole
// window.
FocusScope {
    id: panel

    required property string meetingId
    // The direct conversation to open; empty for the one of everybody.
    property string peerChatId

    signal closeRequested()

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }
    AppText {
        anchors.centerIn: parent
        text: Texts.chat_noMessages
        color: Theme.textSoft
    }
}
