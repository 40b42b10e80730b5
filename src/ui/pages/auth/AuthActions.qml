import QtQuick
import QtQuick.Layouts

// A form's main button with the one that cancels: side by side on wide pages, the main one last;
// one above the other on narrow ones, the main one first. Declare the main one first.
GridLayout {
    required property bool wide

    columns: wide ? 2 : 1
    layoutDirection: wide ? Qt.RightToLeft : Qt.LeftToRight
    columnSpacing: 12
    rowSpacing: 12
}
