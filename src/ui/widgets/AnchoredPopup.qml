import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A panel that opens beside a control: below it, or above it where there is more room.
T.Popup {
    id: control

    property rect anchor
    property real gap: 4
    property ThemeColors colors: Theme

    function openAt(item: Item) {
        openAtRect(item.mapToItem(null, 0, 0, item.width, item.height));
    }
    function openAtRect(rectangle: rect) {
        anchor = rectangle;
        open();
    }

    readonly property size window: parent ? Qt.size(parent.width, parent.height) : Qt.size(0, 0)
    readonly property size limit: Placement.menuLimit(anchor, window, gap)
    readonly property point place: Placement.menuPosition(anchor, window, Qt.size(width, height), gap, Texts.rightToLeft)

    parent: T.Overlay.overlay
    modal: true
    dim: false
    focus: true
    horizontalPadding: 0
    verticalPadding: 8
    closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
    width: Math.min(implicitWidth, limit.width)
    height: Math.min(implicitHeight, limit.height)
    implicitWidth: contentItem.implicitWidth + leftPadding + rightPadding
    implicitHeight: contentItem.implicitHeight + topPadding + bottomPadding
    x: place.x
    y: place.y

    background: Rectangle {
        radius: Theme.radius
        color: control.colors.surface
        border.width: 1
        border.color: control.colors.border
        Shadow {
            radius: parent.radius
            spread: 12
            color: control.colors.isDark ? "#66000000" : "#241E293B"
        }
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 150; easing.type: Easing.OutQuad }
    }
    exit: Transition {
        NumberAnimation { property: "opacity"; to: 0; duration: 150; easing.type: Easing.OutQuad }
    }
}
