import QtQuick
import Palvora.RoomKit
import Palvora.Theme
import Palvora.Widgets

// A picture to press. Its text is its tooltip and its accessible name.
Pressable {
    id: control

    required property string picture  // of the room's icon set: "more_option"
    property bool active: false
    property bool busy: false
    // Still to press: then it says why nothing happens, as its tip does.
    property bool barred: false
    property string reason

    readonly property string asset: "assets/icons/room/" + picture + ".svg"
    readonly property bool selfColoured: RoomIcons.isSelfColoured(asset)

    Accessible.description: barred ? reason : ""
    implicitWidth: 34
    implicitHeight: 34
    radius: 9
    opacity: barred ? 0.4 : busy ? 0.6 : 1

    contentItem: Item {
        RoomIcon {
            anchors.centerIn: parent
            icon: control.asset
            size: control.selfColoured ? 30 : 22
            color: control.selfColoured ? "transparent" : control.active ? AppColors.primaryLight : Theme.colorInk
        }
    }
    background: Rectangle {
        color: "transparent"
        PressTint {
            control: control
            color: Theme.colorInk
        }
    }
    ButtonTip {
        control: control
        text: control.barred ? control.reason : control.text
    }
}
