import QtQuick
import QtQuick.Templates as T
import Palvora.Widgets

// People above the list of those who are in the meeting: as many as there is room for, but one whole
// row with its buttons. Half a row at the end shows that more follow.
ListView {
    property real tallest: 240
    readonly property real rowHeight: currentItem?.height ?? 48
    readonly property real fitting: Math.max(1, Math.floor(tallest / rowHeight - 0.5)) + 0.5

    width: parent ? parent.width : 0
    height: rowHeight * (count * rowHeight <= tallest ? count : Math.min(count, fitting))
    clip: true
    // Whoever comes later does not find the keyboard on himself.
    onCountChanged: if (count === 0) focus = false
    Unasked.rows: model
    // Whoever is let in leaves it, and others move up to below the pointer.
    Unasked.once: true
    Unasked.keys: false
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: AppScrollBar {}
}
