import QtQuick
import Palvora.Texts
import Palvora.Theme

// A button that opens a menu beside itself. `entries` is the menu's list, which the open menu
// follows, or a function that gives it each time the menu opens.
AppIconButton {
    id: button

    required property var entries
    // Stands in the place of the icon.
    property Component face
    property real gap: Theme.spaceXs
    property bool above: false
    // Opens when the mouse goes down, not when it comes up.
    property bool opensOnPress: false

    signal selected(var value)

    iconName: "dots-three-vertical-bold"
    text: Texts.commonMore
    menuOpen: loader.item?.visible ?? false
    checked: menuOpen
    implicitWidth: (faceLoader.item ? faceLoader.item.implicitWidth : iconSize) + leftPadding + rightPadding
    implicitHeight: (faceLoader.item ? faceLoader.item.implicitHeight : iconSize) + topPadding + bottomPadding
    Accessible.role: Accessible.ButtonMenu

    contentItem: Item {
        Icon {
            anchors.centerIn: parent
            name: button.iconName
            size: button.iconSize
            color: button.tint
            visible: !button.face
        }
        Loader {
            id: faceLoader
            anchors.fill: parent
            sourceComponent: button.face
        }
    }

    onPressed: if (opensOnPress) openMenu()
    onClicked: if (!menuOpen) openMenu()

    function closeMenu() {
        loader.item?.close();
    }
    function openMenu() {
        const madeNow = typeof entries === "function";
        const list = madeNow ? entries() : entries;
        if (list.length === 0)
            return;
        loader.active = true;
        loader.item.entries = madeNow ? list : Qt.binding(() => button.entries);
        // The menu opens just beyond the glyph, not beyond the whole touch area.
        const half = face ? height / 2 : Math.min(height / 2, iconSize / 2 + 4);
        loader.item.openAt(button, Qt.rect(0, height / 2 - half, width, 2 * half));
    }

    Loader {
        id: loader
        active: false
        sourceComponent: AnchoredMenu {
            gap: button.gap
            above: button.above
            onSelected: value => button.selected(value)
        }
    }
}
