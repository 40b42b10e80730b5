import QtQuick
import Palvora.Pages.SharedMedia
import Palvora.Theme
import Palvora.Widgets

Window {
    visible: true
    color: content.Theme.page

    Item {
        id: content
        anchors.fill: parent
        Theme.isDark: true

        SharedMediaView {
            anchors.fill: parent
            meetingId: "m1"
        }
    }
    AppOverlay {}
}
