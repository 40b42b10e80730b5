import QtQuick
import QtQuick.Templates as T
import Palvora.ScreenShare
import Palvora.Theme
import Palvora.Widgets

// The screens, or the windows, to choose from.
GridView {
    id: grid

    required property ScreenPickerModel sources
    required property int columns
    required property string emptyText

    // Half a gap is around each tile, with room for the ring that the keyboard moves.
    readonly property real rim: 5

    anchors.fill: parent
    anchors.margins: -rim
    anchors.topMargin: Theme.spaceM - rim
    cellWidth: Math.floor(width / columns)
    cellHeight: Math.round((cellWidth - 2 * rim) * 3 / 4) + 2 * rim
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: AppScrollBar {
        anchors.rightMargin: grid.rim
    }
    delegate: FocusScope {
        id: cell

        required property int index
        required property string sourceId
        required property string title
        required property var picture

        width: grid.cellWidth
        height: grid.cellHeight

        SourceTile {
            anchors.fill: parent
            anchors.margins: grid.rim
            focus: true
            focusPolicy: cell.GridView.isCurrentItem || activeFocus ? Qt.StrongFocus : Qt.ClickFocus
            text: cell.title
            picture: cell.picture
            chosen: grid.sources.chosenId === cell.sourceId
            onClicked: grid.sources.chosenId = cell.sourceId
            onActiveFocusChanged: if (activeFocus) grid.currentIndex = cell.index
        }
    }

    AppText {
        anchors.centerIn: parent
        text: grid.emptyText
        visible: grid.count === 0
        soft: true
    }
}
