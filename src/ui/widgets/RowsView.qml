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
    // A hidden list leaves the keyboard to the page, which says its name.
    enabled: visible
    Accessible.role: Accessible.List

    function holds(part: Item, item: Item): bool {
        while (item && item !== part)
            item = item.parent;
        return item !== null;
    }
    function give(item: Item) {
        item.forceActiveFocus(Qt.TabFocusReason);
        part = partOf(item);
    }
    function walk(by: int) {
        list.currentIndex = Math.max(0, Math.min(list.count - 1, list.currentIndex + by));
        list.positionViewAtIndex(list.currentIndex, ListView.Contain);
        // A row that is not pressed itself leads to its first button.
        if (list.currentItem)
            give(firstStop(list.currentItem) ?? list.currentItem);
    }

    // What Tab goes through, in this order, and where it is now; -1 is outside. Left to itself it
    // would take the rows as they were made.
    readonly property var parts: [start, list.headerItem, list.currentItem, list.footerItem, end]
    property int part: -1

    function partOf(item: Item): int {
        return parts.findIndex(place => place && holds(place, item));
    }
    function firstStop(place: Item): Item {
        if (!place || (place.activeFocusOnTab && place.visible && place.enabled))
            return place;
        const next = place.nextItemInFocusChain(true);
        return holds(place, next) ? next : null;
    }
    function go(from: int, forward: bool) {
        if (list.currentIndex < 0)
            list.currentIndex = 0;
        const by = forward ? 1 : -1;
        for (let next = from + by; next > 0 && next < parts.length - 1; next += by) {
            const stop = firstStop(parts[next]);
            if (!stop)
                continue;
            if (parts[next] === list.currentItem)
                walk(0);
            else
                give(stop);
            return;
        }
        const beyond = (forward ? end : start).nextItemInFocusChain(forward);
        if (beyond === start || beyond === end)
            go(parts.indexOf(beyond), forward);
        else
            beyond.forceActiveFocus(forward ? Qt.TabFocusReason : Qt.BacktabFocusReason);
    }

    // The keyboard has moved, by whatever means.
    function follow(item: Item) {
        const before = part;
        part = partOf(item);
        if (!holds(view, item) || (part === before && part >= 0))
            return;
        if (item === start || item === end) {
            const entered = before < 0;
            go(entered ? part : before, entered === (item === start));
        } else if (item === list) {
            walk(0);
        } else if (before >= 0 && [Qt.TabFocusReason, Qt.BacktabFocusReason].includes(item.focusReason)) {
            go(before, item.focusReason === Qt.TabFocusReason);
        } else if (part < 0) {
            // A row that is pressed is the one to go on from.
            const place = item.mapToItem(list.contentItem, item.width / 2, item.height / 2);
            list.currentIndex = list.indexAt(place.x, place.y);
            item.forceActiveFocus(Qt.MouseFocusReason);
            part = partOf(item);
        }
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

    // Who comes by Tab, from either side, finds the same row again.
    Item {
        id: start
        activeFocusOnTab: list.count > 0
    }
    ListView {
        id: list

        anchors.fill: parent
        focus: true
        keyNavigationEnabled: false
        boundsBehavior: Flickable.StopAtBounds
        interactive: contentHeight > height
        clip: interactive
        highlightMoveDuration: 0
        highlightFollowsCurrentItem: false
        Unasked.rows: model
        Unasked.matter: headerItem?.height
        Unasked.keys: false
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
    Item {
        id: end
        activeFocusOnTab: list.count > 0
    }
}
