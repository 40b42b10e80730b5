import QtQuick
import Palvora.Navigation
import Palvora.Theme

// Stands in for a page that this version does not have yet.
Rectangle {
    color: Theme.page

    Text {
        anchors.centerIn: parent
        width: Math.min(implicitWidth, parent.width - 2 * Theme.spaceXl)
        text: Navigator.location
        textFormat: Text.PlainText
        elide: Text.ElideRight
        color: Theme.textSoft
        font.pixelSize: Theme.titleSize
    }
}
