import QtQuick
import Palvora.ScreenShare
import Palvora.Theme
import Palvora.Widgets

// The button of a meeting that shares the screen.
Window {
    visible: true
    color: content.Theme.page

    Item {
        id: content
        anchors.fill: parent
        Theme.ofMeeting: true

        ScreenShareModel {
            id: sharing
            meetingId: "m1"
        }
        AppButton {
            text: sharing.sharing ? "Sharing" : "Not sharing"
            onClicked: sharing.press()
        }
    }
    AppOverlay { page: content }
}
