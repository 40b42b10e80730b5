import QtQuick
import Palvora.RoomKit
import Palvora.Theme
import Palvora.Widgets

// A picture to press in the controls bar. Its text is its tooltip and its accessible name.
Pressable {
    id: control

    required property string picture  // of the room's icon set: "chat"
    // What it opens is open, or what it starts runs.
    property bool active: false
    // A device that is off.
    property bool off: false
    // Still to press: then it says why nothing happens, as its tip does.
    property bool barred: false
    property string reason
    property bool busy: false
    property int count: 0
    property bool countIsUrgent: true

    readonly property string asset: "assets/icons/room/" + picture + ".svg"
    readonly property bool selfColoured: RoomIcons.isSelfColoured(asset)

    Accessible.description: barred ? reason : ""
    grave: off
    implicitWidth: 44
    implicitHeight: 44
    radius: Theme.radiusCard
    opacity: !enabled || barred ? 0.4 : 1
    Behavior on opacity { NumberAnimation { duration: Theme.quick } }

    contentItem: Item {
        RoomIcon {
            anchors.centerIn: parent
            icon: control.asset
            size: control.selfColoured ? 38 : 26
            color: control.selfColoured ? "transparent" : control.active ? Theme.shade : Theme.colorInk
        }
        CountBadge {
            x: control.mirrored ? -3 : parent.width - width + 3
            y: -3
            count: control.count
            urgent: control.countIsUrgent
        }
        Loader {
            x: control.mirrored ? 3 : parent.width - width - 3
            y: parent.height - height - 3
            active: control.busy
            sourceComponent: SlowSign {}
        }
    }
    background: Rectangle {
        radius: control.radius
        color: control.active ? Theme.colorInk : control.off ? Qt.alpha(Theme.error, 0.2) : "transparent"
        Behavior on color { ColorAnimation { duration: Theme.quick } }

        PressTint {
            control: control
            color: control.active ? Theme.shade : Theme.colorInk
        }
    }
    ButtonTip {
        control: control
        text: control.barred && control.reason ? control.reason : control.text
    }
}
