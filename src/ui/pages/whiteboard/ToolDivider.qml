import QtQuick
import Palvora.Theme

// Between two groups of tools.
Item {
    implicitWidth: 24
    implicitHeight: 24

    Rectangle {
        anchors.centerIn: parent
        width: 20
        height: 1
        color: Theme.borderStrong
    }
}
