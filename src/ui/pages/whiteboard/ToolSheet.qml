import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A sheet of tools from the window's lower edge.
AppPopup {
    id: sheet

    default property alias rows: column.data
    // How much of it has come up. Its place follows from that, and from a height that may change.
    property real risen: 1
    readonly property size window: parent ? Qt.size(parent.width, parent.height) : Qt.size(0, 0)

    width: Math.min(window.width, 480)
    height: Math.min(window.height - 48, column.implicitHeight + topPadding + bottomPadding)
    x: Math.round((window.width - width) / 2)
    y: window.height - height * risen
    topPadding: Theme.spaceM
    bottomPadding: Theme.spaceL
    horizontalPadding: Theme.spaceS

    contentItem: MenuKeys {
        focus: true
        Flickable {
            anchors.fill: parent
            contentHeight: column.implicitHeight
            boundsBehavior: Flickable.StopAtBounds
            interactive: contentHeight > height
            clip: interactive
            Column {
                id: column
                width: parent.width
            }
        }
    }
    background: Item {
        clip: true
        Rectangle {
            width: parent.width
            height: parent.height + radius
            radius: Theme.radiusSheet
            color: Theme.popup
        }
    }
    enter: Transition {
        NumberAnimation { property: "risen"; from: 0; to: 1; duration: Theme.slow; easing.type: Easing.OutCubic }
    }
    exit: Transition {
        NumberAnimation { property: "risen"; to: 0; duration: Theme.normal; easing.type: Easing.InCubic }
    }
}
