import QtQuick
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The chat of the meeting "m1" in a window of its own.
Window {
    property bool closed: false

    visible: true
    width: 360
    height: 720

    Item {
        anchors.fill: parent
        LayoutMirroring.enabled: Texts.rightToLeft
        LayoutMirroring.childrenInherit: true

        ChatPanel {
            anchors.fill: parent
            focus: true
            meetingId: "m1"
            onCloseRequested: closed = true
        }
        AppOverlay { anchors.fill: parent }
    }
}
