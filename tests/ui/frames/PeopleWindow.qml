import QtQuick
import Palvora.Example

Window {
    visible: true

    PeoplePage {
        anchors.fill: parent
    }
}
