import QtQuick

// One column of an AppTable.
QtObject {
    property string title
    // A column of buttons keeps its place when the table turns into rows.
    property bool buttons: title === ""
    // What the rows' model calls the text of the cell, and a softer line below it.
    property string role
    property string noteRole
    // Drawn in place of the text. It finds the row's values in `row`, and in `room` how wide it may be:
    // AppBadge { text: row.status }
    property Component cell

    // Its part of the width that the fixed ones leave.
    property real share: 1
    property real fixedWidth: 0
    property real minimumWidth: fixedWidth > 0 ? fixedWidth : 96
    // Not for what follows the width of the window: with cells that go and come then, Qt 6.4 crashes.
    property bool shown: true
    // Also where a row is a small form.
    property bool inForm: true

    property bool sortable: false
    // Where the text would sort wrongly, as dates do, the value behind it.
    property string sortRole: role

    // What it shows of a row. Without a name one must not ask: newer versions of Qt give the row itself.
    function textOf(row: var): var {
        return role === "" ? "" : row[role] ?? "";
    }
    function noteOf(row: var): var {
        return noteRole === "" ? "" : row[noteRole] ?? "";
    }
}
