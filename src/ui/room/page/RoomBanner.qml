import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A line over the whole width that people should not miss.
Rectangle {
    id: banner

    required property string icon
    required property string text
    property color ink: Theme.colorInk

    implicitHeight: label.implicitHeight + 18
    Spoken.news: text

    Row {
        anchors.centerIn: parent
        spacing: Theme.spaceS

        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: banner.icon
            size: 18
            color: banner.ink
        }
        AppText {
            id: label
            anchors.verticalCenter: parent.verticalCenter
            width: Math.min(implicitWidth, banner.width - 58)
            text: banner.text
            color: banner.ink
            font.pixelSize: Theme.smallSize
            font.weight: Font.DemiBold
            maximumLineCount: 2
            elide: Text.ElideRight
        }
    }
}
