import QtQuick
import QtQuick.Templates as T
import Palvora.Widgets

// Scrolls what is too high for its place, and follows the keyboard.
Flickable {
    id: view

    contentWidth: width
    boundsBehavior: Flickable.StopAtBounds
    interactive: contentHeight > height
    T.ScrollBar.vertical: AppScrollBar {}

    KeyboardSight { view: view }
}
