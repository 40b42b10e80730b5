import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Widgets

// A conversation, the newest message at the bottom. Without functions for them, messages have no
// menu and no readers.
FocusScope {
    id: messages

    required property var model
    property string myChatId
    // These get the key of a message: rows move while a menu is open.
    property var menuFor: key => []
    property var readersFor: key => []
    property bool canReply: false
    // What comes then is brought into sight.
    property bool atEnd: true

    signal chosen(string key, string entry)
    signal olderWanted()

    function toEnd() {
        list.cancelFlick();
        list.sticks = true;
        settling.call();
    }
    function openMenu(key: string, item: Item) {
        menu.key = key;
        menu.show(item, menuFor(key));
    }

    HoverHandler {
        id: pointer
        onHoveredChanged: list.lookUnderPointer()
        onPointChanged: list.lookUnderPointer()
    }
    ListView {
        id: list
        objectName: "messages"
        Accessible.role: Accessible.List
        Accessible.name: Texts.room_displayTabChat
        HeardRow { row: list.activeFocus ? list.currentItem : null }

        // Kept while older messages are on their way, so that they are asked for once.
        property int askedAt: -1

        anchors.fill: parent
        focus: true
        clip: true
        verticalLayoutDirection: ListView.BottomToTop
        boundsBehavior: Flickable.StopAtBounds
        cacheBuffer: 600
        activeFocusOnTab: true
        currentIndex: -1
        highlightFollowsCurrentItem: true
        highlightMoveDuration: 0
        model: messages.model
        header: Item { height: 12 }
        footer: Item { height: 6 }
        T.ScrollBar.vertical: AppScrollBar { id: bar }

        // A list that shows its end keeps showing it when its rows or it itself change their height.
        // Only who scrolls leaves the end, and comes back to it where the scrolling stops.
        property bool sticks: true
        readonly property bool scrolls: moving || bar.pressed
        onScrollsChanged: {
            sticks = !scrolls && atYEnd;
            leaves = scrolls;
            settling.call();
        }
        // The end, as opposed to coming back to it: taken for granted until the list has moved.
        property bool leaves: false
        onLeavesChanged: if (leaves) messages.atEnd = false
        onVerticalVelocityChanged: {
            if (!scrolls || verticalVelocity === 0)
                return;
            leaves = verticalVelocity < 0;
            lookWhere();
        }
        // Elsewhere the lowest row in sight keeps its place. The list itself sees to that only for
        // changes out of sight.
        property Item lowest
        property real lowestAt
        readonly property real extent: contentHeight + height
        onExtentChanged: settling.call()
        BeforePicture {
            id: settling
            onDue: {
                if (list.sticks) {
                    list.positionViewAtBeginning();
                } else if (list.lowest && !list.scrolls) {
                    list.contentY = list.lowest.y - list.lowestAt - list.height;
                    list.returnToBounds();
                }
                list.lookWhere();
                list.lookUnderPointer();
            }
        }
        // Not while it lays out its rows: its measures change one after the other.
        function lookWhere() {
            const end = originY + contentHeight - height;
            messages.atEnd = !leaves && end - contentY <= 64;
        }
        // Rows move under a pointer that rests, and do not always hear that it has left them.
        property Item pointed
        function lookUnderPointer() {
            const place = contentItem.mapFromItem(messages, pointer.point.position);
            if (!pointer.hovered)
                pointed = null;
            else if (!pointed || !pointed.offersAt(place))
                pointed = itemAt(place.x, place.y);
        }
        onCurrentIndexChanged: sticks = currentIndex < 1
        onContentYChanged: {
            lowest = itemAt(0, contentY + height - 1);
            lowestAt = lowest ? lowest.y - contentY - height : 0;
            lookWhere();
            lookUnderPointer();
            if (contentY - originY < height && askedAt !== count && count > 0) {
                askedAt = count;
                messages.olderWanted();
            }
        }
        Keys.onUpPressed: currentIndex = Math.min(count - 1, currentIndex + 1)
        Keys.onDownPressed: currentIndex = Math.max(-1, currentIndex - 1)
        Keys.onReturnPressed: if (currentItem) messages.openMenu(currentItem.key, currentItem.anchor)
        Keys.onMenuPressed: if (currentItem) messages.openMenu(currentItem.key, currentItem.anchor)

        delegate: MessageRow {
            id: line
            width: list.width
            pointed: list.pointed === line
            myChatId: messages.myChatId
            current: ListView.isCurrentItem && list.activeFocus
            canReply: messages.canReply
            onMenuWanted: item => messages.openMenu(key, item)
            onReplyWanted: messages.chosen(key, "reply")
            onRetryWanted: messages.chosen(key, "again")
            onReadersWanted: item => readers.show(item, messages.readersFor(key))
        }
    }
    AnchoredMenu {
        id: menu

        property string key

        onSelected: value => messages.chosen(key, value)
    }
    ReadersPopup { id: readers }
}
