import QtQuick
import Palvora.Devices
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The camera's backgrounds, as pictures to choose from.
FocusScope {
    id: grid

    property int columns: 3
    // Small tiles, for places with many columns.
    property bool compact: false
    // The colour of what the grid lies on.
    property color ground: Theme.surface
    readonly property alias offered: menu.offered

    readonly property real gap: Theme.spaceS
    readonly property real tileWidth: (width - (columns - 1) * gap) / columns

    implicitHeight: flow.implicitHeight
    Accessible.role: Accessible.List

    // The arrow keys move between the tiles, which are one stop for Tab.
    function step(from: int, by: int) {
        tiles.itemAt(Math.max(0, Math.min(tiles.count - 1, from + by))).forceActiveFocus(Qt.TabFocusReason);
    }

    BackgroundMenu { id: menu }
    PhotoFileDialog {
        id: own
        title: Texts.room_bgCustomTile
        filter: PhotoFiles.filter(["svg"])
        onChosen: files => menu.chooseOwn(files[0])
    }

    Grid {
        id: flow
        width: parent.width
        columns: grid.columns
        spacing: grid.gap

        Repeater {
            id: tiles
            model: menu.offered ? menu.tiles.length : 0

            BackgroundTile {
                required property int index
                readonly property var tile: menu.tiles[index]

                width: grid.tileWidth
                height: width / 1.6
                text: tile?.text ?? ""
                iconName: tile?.icon ?? ""
                picture: tile?.picture ?? ""
                chosen: menu.chosen === index
                compact: grid.compact
                ground: grid.ground
                busy: index === 2 && menu.reading
                focus: index === Math.max(0, menu.chosen)
                focusPolicy: index === Math.max(0, menu.chosen) ? Qt.StrongFocus : Qt.ClickFocus
                onClicked: if (!menu.choose(index)) own.open(grid)
                Keys.onLeftPressed: grid.step(index, mirrored ? 1 : -1)
                Keys.onRightPressed: grid.step(index, mirrored ? -1 : 1)
                Keys.onUpPressed: grid.step(index, -grid.columns)
                Keys.onDownPressed: grid.step(index, grid.columns)
            }
        }
    }
}
