import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// One thing over the whole screen. The window goes back to what it was when this closes.
AppPopup {
    id: page

    // Of the program, which is no Window of QML.
    property QtObject window: null
    property int formerVisibility: Window.Windowed

    width: parent?.width ?? 0
    height: parent?.height ?? 0
    dim: false
    showsPage: true
    Component.onCompleted: open()
    closePolicy: T.Popup.CloseOnEscape

    onAboutToShow: {
        window = parent.Window.window;
        formerVisibility = window.visibility;
        window.showFullScreen();
    }
    onAboutToHide: restore()
    // What it shows can end, and its place on the stage with it.
    Component.onDestruction: restore()

    function restore() {
        if (window)
            window.visibility = formerVisibility;
        window = null;
    }

    background: Rectangle {
        color: Theme.film
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.slow }
    }
}
