import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// The bar itself: tools in a column or a row, which scrolls where it is too long.
Rectangle {
    id: strip

    required property bool vertical
    default property alias content: line.data

    implicitWidth: line.implicitWidth + 12
    implicitHeight: line.implicitHeight + 12
    radius: 28
    color: Theme.roomTools

    Shadow {}
    Flickable {
        anchors.fill: parent
        anchors.margins: Theme.spaceSign
        contentWidth: line.implicitWidth
        contentHeight: line.implicitHeight
        interactive: contentWidth > width || contentHeight > height
        boundsBehavior: Flickable.StopAtBounds
        clip: interactive
        T.ScrollBar.vertical: AppScrollBar {
            visible: strip.vertical && size < 1
        }

        Grid {
            id: line
            columns: strip.vertical ? 1 : 99
            horizontalItemAlignment: Grid.AlignHCenter
            verticalItemAlignment: Grid.AlignVCenter
        }
    }
}
