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

    anchors.fill: parent
    anchors.topMargin: Theme.spaceM
    // The gap after the last column lies outside.
    anchors.rightMargin: -10
    cellWidth: Math.floor(width / columns)
    cellHeight: Math.round((cellWidth - 10) * 3 / 4) + 10
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: AppScrollBar {
        anchors.rightMargin: 10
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
            anchors.rightMargin: 10
            anchors.bottomMargin: 10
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
