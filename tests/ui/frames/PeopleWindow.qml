import QtQuick
import Palvora.Example
import Palvora.Widgets

Window {
    visible: true

    PeoplePage {
        anchors.fill: parent
    }
    AppOverlay {
        anchors.fill: parent
    }
}
