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
    readonly property bool narrow: room < sum(least)
    readonly property var widths: {
        // Who would get too little by his share gets what he needs, and the others share the rest.
        const given = column => column.fixedWidth > 0 ? column.fixedWidth : least(column);
        let served = shown.filter(column => column.fixedWidth > 0);
        for (;;) {
            const sharing = shown.filter(column => !served.includes(column));
            const rest = served.reduce((rest, column) => rest - given(column), room);
            const share = rest / sharing.reduce((total, column) => total + column.share, 0);
            const lacking = sharing.filter(column => share * column.share < least(column));
            if (lacking.length === 0 || narrow)
                return shown.map(column => Math.floor(served.includes(column) ? given(column) : share * column.share));
            served = served.concat(lacking);
        }
    }
    readonly property FontMetrics titles: FontMetrics {
        font.family: Theme.fontFamily
        font.pixelSize: Theme.smallSize
        font.weight: Font.DemiBold
    }

    // A title breaks between its words only.
    function least(column: TableColumn): real {
        // Reading it makes the widths follow the font, which is set after their first use.
        titles.font;
        const words = column.title.split(" ").map(word => Math.ceil(titles.advanceWidth(word)) + 1);
        return Math.max(column.minimumWidth, Math.max(...words) + (column.sortable ? 14 + Theme.spaceXs : 0));
    }

    function sum(part: var): real {
        return shown.reduce((total, column) => total + part(column), 0);
    }
}
