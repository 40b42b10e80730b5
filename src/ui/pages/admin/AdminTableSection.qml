import QtQuick
import Palvora.Frames
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A part of the administration that is a table: its search and buttons, the rows, a menu for each.
FocusScope {
    id: section

    required property AdminListModel list
    required property list<TableColumn> columns
    // The menu of a row, which finds the row's values in `row`.
    property Component actions
    property alias searchHint: search.placeholderText
    default property alias tools: end.data

    focus: true

    Item {
        id: bar
        width: parent.width
        height: search.height

        BoxedTextField {
            id: search
            anchors.left: parent.left
            width: Math.min(280, parent.width - end.width - Theme.spaceS)
            iconName: "magnifying-glass"
            clearable: true
            placeholderText: Texts.adminSearchHint
            onAccepted: section.list.find(text)
            onTextChanged: if (section.list.searchesService && text === "") section.list.find("")
            onShownChanged: if (!section.list.searchesService) section.list.find(shown)
        }
        Row {
            id: end
            anchors.right: parent.right
            height: search.height
            spacing: Theme.spaceS
        }
    }
    PagedTable {
        id: table
        anchors.top: bar.bottom
        anchors.topMargin: Theme.spaceL
        anchors.bottom: parent.bottom
        width: parent.width
        list: section.list
        columns: section.actions ? Array.from(section.columns).concat([menus]) : section.columns
        emptyTitle: Texts.adminNoData
        rangeText: (first, last, total) => Texts.adminPageInfo(first, last, total)
    }
    TableColumn {
        id: menus
        title: Texts.adminColActions
        buttons: true
        minimumWidth: 84
        fixedWidth: table.narrow ? 36 : minimumWidth
        cell: section.actions
    }
}
