import QtQuick
import Palvora.Theme

// Where the columns of a table stand.
QtObject {
    id: measures

    required property list<TableColumn> columns
    required property real width

    readonly property real margin: Theme.spaceL
    readonly property real gap: Theme.spaceM
    readonly property var shown: Array.from(columns).filter(column => column.shown)
    readonly property real room: width - 2 * margin - gap * (shown.length - 1)

    // The columns do not fit beside each other.
    readonly property bool narrow: room < sum(column => column.minimumWidth)
    readonly property var widths: {
        const share = (room - sum(column => column.fixedWidth)) / sum(column => column.fixedWidth > 0 ? 0 : column.share);
        return shown.map(column => Math.floor(column.fixedWidth > 0 ? column.fixedWidth : share * column.share));
    }

    function sum(part: var): real {
        return shown.reduce((total, column) => total + part(column), 0);
    }
}
