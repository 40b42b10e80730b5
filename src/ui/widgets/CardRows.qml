import QtQuick
import Palvora.Widgets

// Rows of a card when there may be any number of them, like the people invited to a meeting. Beyond a
// few they scroll by themselves, and only those in sight exist.
RowsView {
    width: parent ? parent.width : implicitWidth
    height: Math.min(implicitHeight, 400)
    visible: list.count > 0
}
