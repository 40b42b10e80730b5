import QtQuick
import Palvora.Theme
import Palvora.Widgets

Rectangle {
    id: chip

    required property string name

    implicitWidth: face.width + 20
    implicitHeight: 28
    radius: Theme.radius
    color: Theme.pictureText

    Row {
        id: face
        anchors.centerIn: parent
        spacing: Theme.spaceSign

        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: "monitor-arrow-up"
            size: 14
            color: Theme.colorInk
        }
        AppText {
            width: Math.min(220, Math.ceil(implicitWidth))
            text: chip.name
            color: Theme.colorInk
            font.pixelSize: Theme.captionSize
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
    }
}
