import QtQuick.Templates as T
import Palvora.Widgets

// What is said above everything else in the window, dialogs and calls included. It takes no keys from
// what lies below.
T.Popup {
    parent: T.Overlay.overlay
    closePolicy: T.Popup.NoAutoClose
    z: 1000
    onAboutToShow: Layers.letTabIn(contentItem.parent)
}
