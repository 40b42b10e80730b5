import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppIconButton {
    iconName: "nav/bell"
    iconSize: 18
    padding: 9
    text: Texts.nav_notifications

    Rectangle {
        anchors.right: parent.right
        anchors.top: parent.top
        anchors.margins: Theme.spaceSign
        width: 8
        height: 8
        radius: Theme.radiusS
        color: Theme.error
    }
}
