import QtQuick
import Palvora.Navigation
import Palvora.Theme

// Stands in for a page that this version does not have yet.
Rectangle {
    color: Theme.page

    Text {
        anchors.centerIn: parent
        text: Navigator.location
        color: Theme.textSoft
        font.pixelSize: Theme.titleSize
    }
}
