import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// Below its control, or above it at the bottom of the window.
T.ToolTip {
    id: control

    property bool above: false
    Component.onDestruction: Layers.takeAway(control)
    onAboutToShow: above = parent.mapToItem(null, 0, parent.height).y + height + 14 > parent.Window.height

    x: Math.round((parent.width - width) / 2)
    y: above ? -height - 6 : parent.height + 6
    margins: Theme.spaceS
    padding: Theme.spaceSign
    horizontalPadding: 10
    delay: 600
    closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
    implicitWidth: Math.min(280, contentItem.implicitWidth + leftPadding + rightPadding)
    implicitHeight: contentItem.implicitHeight + topPadding + bottomPadding

    contentItem: AppText {
        text: control.text
        color: Theme.colorInk
        font.pixelSize: Theme.captionSize
        // It is in the name of its control.
        Accessible.ignored: true
    }
    background: Rectangle {
        color: Theme.snack
        radius: 6
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.quick }
    }
    exit: Transition {
        NumberAnimation { property: "opacity"; to: 0; duration: Theme.quick }
    }
}
