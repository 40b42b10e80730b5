import QtQuick
import Palvora.Texts
import Palvora.Theme

// The foot of a table whose rows come page by page: which ones these are, how many make a page, and
// the way to the others. Pages count from 0.
Item {
    id: pager

    required property int page
    required property int pageSize
    // Rows on a page, which may be fewer than were asked for.
    property int perPage: pageSize
    // Rows on all pages.
    required property int total
    property list<int> sizes: [10, 25, 50, 100]
    // Says which rows these are.
    property string rangeText: Texts.hosts_showing(first, last, total)

    signal pageChosen(int page)
    signal sizeChosen(int size)

    readonly property int first: total > 0 ? page * perPage + 1 : 0
    readonly property int last: Math.min(total, (page + 1) * perPage)
    readonly property bool oneLine: range.implicitWidth + tools.width + Theme.spaceXl <= width

    implicitWidth: 600
    implicitHeight: oneLine ? 52 : tools.height + range.height + 3 * Theme.spaceS

    AppText {
        id: range
        anchors.left: parent.left
        y: pager.oneLine ? (pager.height - height) / 2 : Theme.spaceS
        text: pager.rangeText
        soft: true
        font.pixelSize: Theme.smallSize
        wrapMode: Text.NoWrap
    }
    Row {
        id: tools
        anchors.right: parent.right
        y: pager.oneLine ? (pager.height - height) / 2 : range.height + 2 * Theme.spaceS
        spacing: Theme.spaceS

        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: Texts.hosts_rowsPerPage
            soft: true
            font.pixelSize: Theme.smallSize
            wrapMode: Text.NoWrap
            Accessible.ignored: true
        }
        AppSelect {
            anchors.verticalCenter: parent.verticalCenter
            width: 84
            fieldHeight: 36
            name: Texts.hosts_rowsPerPage
            model: Array.from(pager.sizes)
            currentIndex: Array.from(pager.sizes).indexOf(pager.pageSize)
            onActivated: index => pager.sizeChosen(pager.sizes[index])
        }
        AppIconButton {
            anchors.verticalCenter: parent.verticalCenter
            iconName: "caret-left"
            text: Texts.hosts_previous
            rapid: true
            enabled: pager.page > 0
            onClicked: pager.pageChosen(pager.page - 1)
        }
        AppIconButton {
            anchors.verticalCenter: parent.verticalCenter
            iconName: "caret-right"
            text: Texts.hosts_next
            rapid: true
            enabled: pager.last < pager.total
            onClicked: pager.pageChosen(pager.page + 1)
        }
    }
}
