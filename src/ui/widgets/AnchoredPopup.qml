import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A panel that opens beside a control, where there is room. Menus that look different from
// AnchoredMenu are made of it and MenuKeys.
AppPopup {
    id: control

    property rect anchor
    property real gap: Theme.spaceXs
    // Opens above where it fits on both sides.
    property bool above: false

    function openAt(item: Item) {
        openAtRect(item.mapToItem(null, 0, 0, item.width, item.height));
    }
    function openAtRect(rectangle: rect) {
        anchor = rectangle;
        open();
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
