import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A list of any length, of which only the rows in sight exist. It is one stop for the Tab key: the
// arrows walk from row to row, Tab goes on through the buttons of that row and then leaves.
//
//   RowsView {
//       model: contacts.people
//       delegate: AppListRow { width: ListView.view.width … }
//   }
FocusScope {
    id: view

    property alias model: list.model
    property alias delegate: list.delegate
    // The role whose text stands above the rows that share it, like their day.
    property string sectionRole
    property alias spacing: list.spacing
    property alias list: list
    // Scrolls with the rows, above them.
    property alias header: list.header

    // There is more to load; `loadingMore` while it comes.
    property bool hasMore: false
    property bool loadingMore: false
    signal moreWanted()
    // Only what was asked for here is waited for here.
    property bool asked: false
    onLoadingMoreChanged: if (!loadingMore) asked = false

    implicitHeight: list.contentHeight
    implicitWidth: 280
    Accessible.role: Accessible.List

    function holds(item: Item): bool {
        while (item && item !== view)
            item = item.parent;
        return item === view;
    }
    // The row that holds an item; null for what is none.
    function rowOf(item: Item): Item {
        while (item && item.parent !== list.contentItem)
            item = item.parent;
        return item === list.headerItem || item === list.footerItem ? null : item;
    }
    function walk(by: int) {
        list.currentIndex = Math.max(0, Math.min(list.count - 1, list.currentIndex + by));
        list.positionViewAtIndex(list.currentIndex, ListView.Contain);
        list.currentItem?.forceActiveFocus(Qt.TabFocusReason);
    }
    // On from here to what is in no other row.
    function skip(start: Item, forward: bool) {
        let item = start;
        do {
            item = item.nextItemInFocusChain(forward);
        } while (item !== start && (item === list || item === end || ![null, list.currentItem].includes(rowOf(item))));
        item.forceActiveFocus(forward ? Qt.TabFocusReason : Qt.BacktabFocusReason);
    }

    // The keyboard has moved, by whatever means.
    property bool entered: false
    function follow(item: Item) {
        const before = entered;
        entered = holds(item);
        if (item === list || item === end) {
            if (before)
                skip(item, item === end);
            else
                walk(0);
            return;
        }
        const row = rowOf(item);
        if (!row || row === list.currentItem)
            return;
        if (item.focusReason === Qt.TabFocusReason || item.focusReason === Qt.BacktabFocusReason) {
            skip(item, item.focusReason === Qt.TabFocusReason);
            return;
        }
        // One that is pressed is the one to go on from.
        list.currentIndex = list.indexAt(row.x + row.width / 2, row.y + row.height / 2);
        item.forceActiveFocus(Qt.MouseFocusReason);
    }

    Keys.onPressed: event => {
        const screenful = Math.max(1, Math.floor(height / (list.currentItem?.height || 48)) - 1);
        const moves = {
            [Qt.Key_Up]: -1, [Qt.Key_Down]: 1, [Qt.Key_PageUp]: -screenful, [Qt.Key_PageDown]: screenful,
            [Qt.Key_Home]: -list.count, [Qt.Key_End]: list.count
        };
        event.accepted = event.key in moves && list.count > 0;
        if (event.accepted)
            walk(moves[event.key]);
    }

    Connections {
        target: view.Window.window
        function onActiveFocusItemChanged() {
            moved.call();
        }
    }
    // Later, when the window has finished moving it.
    Later {
        id: moved
        onDue: view.follow(view.Window.activeFocusItem)
    }

    ListView {
        id: list

        anchors.fill: parent
        focus: true
        activeFocusOnTab: count > 0
        keyNavigationEnabled: false
        boundsBehavior: Flickable.StopAtBounds
        interactive: contentHeight > height
        clip: interactive
        highlightMoveDuration: 0
        highlightFollowsCurrentItem: false
        T.ScrollBar.vertical: AppScrollBar {}

        section.property: view.sectionRole
        section.delegate: AppText {
            required property string section

            width: list.width
            leftPadding: Theme.spaceL
            rightPadding: Theme.spaceL
            topPadding: Theme.spaceL
            bottomPadding: Theme.spaceXs
            text: section
            soft: true
            font.pixelSize: Theme.smallSize
            font.weight: Font.DemiBold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }

        footer: Item {
            readonly property bool used: view.hasMore || (view.asked && view.loadingMore)

            width: list.width
            height: used ? 60 : 0

            AppButton {
                anchors.centerIn: parent
                kind: AppButton.Text
                visible: parent.used
                busy: view.asked && view.loadingMore
                text: Texts.common_loadMore
                onClicked: {
                    view.asked = true;
                    view.moreWanted();
                }
            }
        }
    }
    // Who comes from behind arrives at the same row.
    Item {
        id: end
        activeFocusOnTab: list.count > 0
    }
}
