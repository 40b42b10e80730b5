import QtQuick
import QtQuick.Templates as T

// One thing over the whole screen. The window goes back to what it was when this closes.
T.Popup {
    id: page

    property int formerVisibility: Window.Windowed

    parent: T.Overlay.overlay
    width: parent?.width ?? 0
    height: parent?.height ?? 0
    modal: true
    dim: false
    focus: true
    Component.onCompleted: open()
    closePolicy: T.Popup.CloseOnEscape

    onAboutToShow: {
        const window = parent.Window.window;
        formerVisibility = window.visibility;
        window.showFullScreen();
    }
    onAboutToHide: parent.Window.window.visibility = formerVisibility

    background: Rectangle {
        color: "#000000"
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: 200 }
    }
}
