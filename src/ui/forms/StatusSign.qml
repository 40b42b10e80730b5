import QtQuick
import Palvora.Theme
import Palvora.Widgets

// An icon on a soft disc of its colour.
Rectangle {
    property alias name: icon.name
    property color tint: Theme.primary

    implicitWidth: 72
    implicitHeight: 72
    radius: 36
    color: Qt.alpha(tint, 0.1)

    Icon {
        id: icon
        anchors.centerIn: parent
        size: 36
        color: parent.tint
    }
}
