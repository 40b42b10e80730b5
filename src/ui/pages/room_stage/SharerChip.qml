import QtQuick
import Palvora.Widgets

Rectangle {
    id: chip

    required property string name

    implicitWidth: face.width + 20
    implicitHeight: 28
    radius: 8
    color: "#A6000000"

    Row {
        id: face
        anchors.centerIn: parent
        spacing: 6

        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: "monitor-arrow-up"
            size: 14
            color: "#FFFFFF"
        }
        AppText {
            width: Math.min(220, Math.ceil(implicitWidth))
            text: chip.name
            color: "#FFFFFF"
            font.pixelSize: 12
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
    }
}
