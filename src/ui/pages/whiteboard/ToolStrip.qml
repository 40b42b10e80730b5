import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// The bar itself: tools in a column or a row, which scrolls where it is too long. What leads to the
// others stays in sight at its end.
Rectangle {
    id: strip

    required property bool vertical
    default property alias content: line.data
    property alias end: foot.data

    implicitWidth: 12 + (vertical ? Math.max(line.implicitWidth, foot.width) : line.implicitWidth + foot.width)
    implicitHeight: 12 + (vertical ? line.implicitHeight + foot.height : Math.max(line.implicitHeight, foot.height))
    radius: 28
    color: Theme.roomTools

    Shadow {}
    Flickable {
        anchors.fill: parent
        anchors.margins: Theme.spaceSign
        anchors.rightMargin: Theme.spaceSign + (strip.vertical ? 0 : foot.width)
        anchors.bottomMargin: Theme.spaceSign + (strip.vertical ? foot.height : 0)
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
    Row {
        id: foot
        anchors.right: parent.right
        anchors.bottom: parent.bottom
        anchors.margins: Theme.spaceSign
    }
}
