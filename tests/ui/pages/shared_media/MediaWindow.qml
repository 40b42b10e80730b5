import QtQuick
import Palvora.Pages.SharedMedia
import Palvora.Theme
import Palvora.Widgets

Window {
    property string meetingId

    visible: true
    color: content.Theme.page

    Item {
        id: content
        anchors.fill: parent
        Theme.ofMeeting: true

        Loader {
            anchors.fill: parent
            active: meetingId !== ""
            sourceComponent: SharedMediaView {
                meetingId: content.Window.window.meetingId
            }
        }
    }
    AppOverlay {}
}
