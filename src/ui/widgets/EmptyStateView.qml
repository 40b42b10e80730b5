import QtQuick
import Palvora.Theme

StateView {
    id: view
    property string iconName: "tray"
    sign: Rectangle {
        implicitWidth: 72
        implicitHeight: 72
        radius: 36
        color: Theme.field
        Icon {
            anchors.centerIn: parent
            name: view.iconName
            size: 32
            color: Theme.textSoft
        }
    }
}
