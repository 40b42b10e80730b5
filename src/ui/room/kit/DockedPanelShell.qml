import QtQuick
import Palvora.Theme

// The ground of everything that stands beside the stage. Its content fills it.
FocusScope {
    id: shell

    default property alias content: holder.data

    focus: true
    Theme.ofMeeting: true

    Rectangle {
        anchors.fill: parent
        anchors.topMargin: 3
        anchors.bottomMargin: 3
        anchors.rightMargin: 3
        radius: Theme.radiusCard
        color: Theme.page
        border.width: Theme.wide ? 1 : 0
        border.color: Theme.colorHairline

        Item {
            id: holder
            anchors.fill: parent
            anchors.margins: 1
            clip: true
        }
    }
}
