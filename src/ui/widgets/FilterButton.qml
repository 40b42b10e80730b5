import QtQuick
import Palvora.Theme

// Says what a list is narrowed to, and opens what changes that: a menu of `entries` as AnchoredMenu
// knows them, or what the page opens when it is clicked.
Pressable {
    id: control

    property string iconName
    property var entries: []
    // The chosen entry, which the menu ticks.
    property var value
    // Something is left out.
    property bool active: false
    property real maximumWidth: 200

    signal selected(var value)

    readonly property color ink: active ? Theme.primary : Theme.text

    implicitWidth: Math.min(maximumWidth, Math.ceil(label.implicitWidth) + signs + leftPadding + rightPadding)
    implicitHeight: 34
    horizontalPadding: Theme.spaceM
    font.pixelSize: Theme.smallSize
    menuOpen: menu.item?.visible ?? false
    Accessible.role: Accessible.ButtonMenu
    onClicked: {
        if (entries.length === 0)
            return;
        menu.active = true;
        menu.item.show(control, entries.map(entry => Object.assign({ checked: entry.value === value }, entry)));
    }

    readonly property real signs: arrow.width + Theme.spaceS + (sign.visible ? sign.width + Theme.spaceS : 0)

    contentItem: Item {
        Icon {
            id: sign
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            name: control.iconName
            visible: name !== ""
            size: 16
            color: control.ink
        }
        AppText {
            id: label
            anchors.left: sign.visible ? sign.right : parent.left
            anchors.leftMargin: sign.visible ? Theme.spaceS : 0
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - control.signs
            text: control.text
            color: control.ink
            font.pixelSize: control.font.pixelSize
            font.weight: Font.Medium
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
        Icon {
            id: arrow
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            name: "caret-down"
            size: 14
            color: Theme.textSoft
        }
    }
    background: Rectangle {
        radius: control.radius
        color: control.active ? Theme.primarySoft : Theme.surface
        border.width: 1
        border.color: control.active ? Theme.primary : control.hovered ? Theme.borderStrong : Theme.border
    }
    Loader {
        id: menu
        active: false
        sourceComponent: AnchoredMenu {
            onSelected: value => control.selected(value)
        }
    }
}
