import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A line of a menu or a sheet of tools, with an icon or a picture of its own.
Pressable {
    id: row

    property string iconName
    property Component face
    property bool danger: false
    // One of several, of which the present one has the tick.
    property bool isChoice: false
    property bool isCurrent: false

    implicitHeight: 48
    horizontalPadding: Theme.spaceL
    radius: Theme.radiusS
    ringGap: 0
    opacity: enabled ? 1 : 0.4
    Accessible.role: Accessible.MenuItem
    Accessible.checkable: isChoice
    Accessible.checked: isCurrent

    contentItem: Item {
        Item {
            id: sign
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            width: 24
            height: 24
            Icon {
                anchors.centerIn: parent
                name: row.iconName
                visible: !row.face
                color: row.danger ? Theme.errorText : Theme.textSoft
            }
            Loader {
                anchors.centerIn: parent
                sourceComponent: row.face
            }
        }
        AppText {
            anchors.left: sign.right
            anchors.right: tick.left
            anchors.leftMargin: Theme.spaceM
            anchors.verticalCenter: parent.verticalCenter
            text: row.text
            color: row.danger ? Theme.errorText : Theme.text
        }
        Icon {
            id: tick
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            name: "check"
            color: Theme.primary
            width: row.isChoice ? size : 0
            visible: row.isCurrent
        }
    }
    background: Rectangle {
        radius: row.radius
        color: row.down ? Theme.pressed : row.hovered || row.activeFocus ? Theme.hover : "transparent"
    }
}
