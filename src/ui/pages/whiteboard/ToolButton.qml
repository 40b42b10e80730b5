import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A round tool. Some show a picture of their own in place of an icon.
AppIconButton {
    id: button

    // One of several tools of which one is in use.
    property bool isChoice: false
    property bool active: false
    property bool danger: false
    property real side: 40
    property Component face

    iconName: ""
    iconSize: 20
    padding: (side - iconSize) / 2
    radius: side / 2
    tint: danger ? Theme.errorText : active ? Theme.text : Theme.textSoft
    fill: active ? Theme.pressed : "transparent"
    Accessible.checkable: isChoice
    Accessible.checked: active

    contentItem: Item {
        Icon {
            anchors.centerIn: parent
            name: button.iconName
            size: button.iconSize
            color: button.tint
            visible: !button.face
        }
        Loader {
            anchors.centerIn: parent
            sourceComponent: button.face
        }
    }
}
