import QtQuick
import Palvora.Widgets

// Rows under a header that sorts them. Where the columns do not fit, each row becomes a small form:
// the first column on top, the others below it with their names.
//
//   AppTable {
//       model: hosts.rows
//       columns: [
//           TableColumn { title: Texts.hosts_colName; role: "name"; sortable: true },
//           TableColumn { title: Texts.hosts_colStatus; cell: AppBadge { text: row.status } }
//       ]
//       onChosen: row => hosts.open(row.id)
//   }
FocusScope {
    id: table

    property alias model: sorted.sourceModel
    required property list<TableColumn> columns
    // Rows can be pressed.
    property bool interactive: false
    property alias hasMore: rows.hasMore
    property alias loadingMore: rows.loadingMore

    // The values of the row that was pressed, by their names in the model.
    signal chosen(var row)
    signal moreWanted()

    // A service that gives a page at a time sorts by itself: then the table only shows how.
    property bool sorting: true
    property string sortBy
    property bool descending: false
    signal sortChosen(string sortBy, bool descending)

    readonly property alias narrow: grid.narrow

    function sort(column: TableColumn) {
        const again = sortBy === column.sortRole;
        descending = again && !descending;
        sortBy = column.sortRole;
        sortChosen(sortBy, descending);
    }

    implicitWidth: 600
    implicitHeight: head.height + rows.implicitHeight
    enabled: visible
    Accessible.role: Accessible.Table

    TableMeasures {
        id: grid
        columns: table.columns
        width: table.width
    }
    SortedRows {
        id: sorted
        sortBy: table.sorting ? table.sortBy : ""
        descending: table.descending
    }
    TableHeader {
        id: head
        width: parent.width
        height: table.narrow ? 0 : 44
        visible: !table.narrow
        measures: grid
        sortBy: table.sortBy
        descending: table.descending
        onChosen: column => table.sort(column)
    }
    RowsView {
        id: rows
        objectName: "rows"
        Accessible.ignored: true
        anchors.top: head.bottom
        anchors.bottom: parent.bottom
        width: parent.width
        focus: true
        model: sorted
        onMoreWanted: table.moreWanted()

        delegate: TableRow {
            width: ListView.view.width
            measures: grid
            interactive: table.interactive
            onClicked: if (interactive) table.chosen(model)
        }
    }
}
