import QtQuick
import QtQuick.Templates as T
import Palvora.Widgets

// What all popups are made of. It goes at once with the place that it was opened from.
T.Popup {
    id: popup

    onAboutToShow: Layers.guard(parent)
    Component.onDestruction: Layers.takeAway(popup)
}
