import QtQuick
import Palvora.Frames
import Palvora.Model
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A table that fills the rest of its page, its rows page by page; or why there are none.
AppCard {
    id: card

    required property PagedListModel list
    required property list<TableColumn> columns
    property alias interactive: table.interactive
    property alias failedTitle: place.failedTitle
    property alias emptyIcon: place.emptyIcon
    property alias emptyTitle: place.emptyTitle
    property alias unmatchedTitle: place.unmatchedTitle

    readonly property alias narrow: table.narrow
    // Says which rows these are.
    property var rangeText: (first, last, total) => Texts.hosts_showing(first, last, total)

    signal chosen(var row)

    implicitHeight: 0
    padding: 0
    raised: false

    AppTable {
        id: table
        anchors.fill: parent
        anchors.bottomMargin: pager.height
        // After a page that does not come, the rows are those of another one.
        visible: card.list.rows.count > 0 && !card.list.failed && !card.list.loading
        focus: true
        sorting: false
        model: card.list.rows
        columns: card.columns
        onChosen: row => card.chosen(row)
    }
    AppPager {
        id: pager
        anchors.bottom: parent.bottom
        x: Theme.spaceL
        width: parent.width - 2 * x
        visible: table.visible
        page: card.list.page
        pageSize: card.list.pageSize
        perPage: card.list.perPage
        total: card.list.total
        rangeText: card.rangeText(first, last, total)
        onPageChosen: page => card.list.page = page
        onSizeChosen: size => card.list.pageSize = size
    }
    ListStates {
        id: place
        anchors.fill: parent
        visible: !table.visible
        list: card.list
    }
}
