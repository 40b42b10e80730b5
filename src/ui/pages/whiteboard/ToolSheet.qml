import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// A sheet of tools from the window's lower edge.
T.Popup {
    id: sheet

    default property alias rows: column.data

    parent: T.Overlay.overlay
    modal: true
    focus: true
    width: parent ? Math.min(parent.width, 480) : 0
    height: parent ? Math.min(parent.height - 48, column.implicitHeight + topPadding + bottomPadding) : 0
    x: parent ? Math.round((parent.width - width) / 2) : 0
    y: parent ? parent.height - height : 0
    topPadding: 12
    bottomPadding: 16
    closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside

    T.Overlay.modal: Rectangle {
        color: "#80000000"
    }
    contentItem: Flickable {
        contentHeight: column.implicitHeight
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        Column {
            id: column
            width: parent.width
        }
    }
    background: Item {
        clip: true
        Rectangle {
            width: parent.width
            height: parent.height + radius
            radius: Theme.radiusSheet
            color: "#1C1C1C"
        }
    }
    enter: Transition {
        NumberAnimation { property: "y"; from: sheet.parent.height; duration: Theme.slow; easing.type: Easing.OutCubic }
    }
    exit: Transition {
        NumberAnimation { property: "y"; to: sheet.parent.height; duration: Theme.normal; easing.type: Easing.InCubic }
    }
}
