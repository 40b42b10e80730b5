import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A panel that opens beside a control, where there is room, and stays beside it. Menus that look different from
// AnchoredMenu are made of it and MenuKeys.
AppPopup {
    id: control

    property rect anchor
    property real gap: Theme.spaceXs
    // Opens above where it fits on both sides.
    property bool above: false

    property Item owner: null
    // Of the owner; empty for all of it.
    property rect part

    function openAt(item: Item, place: var) {
        owner = item;
        part = place ?? Qt.rect(0, 0, 0, 0);
        follow();
        open();
    }
    function follow() {
        const place = part.width > 0 ? part : Qt.rect(0, 0, owner.width, owner.height);
        anchor = owner.mapToItem(null, place.x, place.y, place.width, place.height);
    }
    readonly property Connections following: Connections {
        // What is shown under the pointer only has no place once that is in the menu.
        target: control.visible && control.owner?.visible ? control.owner.Window.window : null
        function onAfterAnimating() {
            control.follow();
        }
    }

    readonly property size window: parent ? Qt.size(parent.width, parent.height) : Qt.size(0, 0)
    readonly property size limit: Placement.menuLimit(anchor, window, gap)
    readonly property point place: Placement.menuPosition(anchor, window, Qt.size(width, height), gap, Texts.rightToLeft, above)

    dim: false
    anchored: true
    width: Math.min(implicitWidth, limit.width)
    height: Math.min(implicitHeight, limit.height)
    implicitWidth: contentItem.implicitWidth + leftPadding + rightPadding
    implicitHeight: contentItem.implicitHeight + topPadding + bottomPadding
    x: place.x
    y: place.y
}
