import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Widgets

// A conversation, the newest message at the bottom. Without functions for them, messages have no
// menu and no readers.
FocusScope {
    id: messages

    required property var model
    required property string meetingId
    property string myChatId
    // These get the key of a message: rows move while a menu is open.
    property var menuFor: key => []
    property var readersFor: key => []
    // What comes then is brought into sight.
    readonly property alias atEnd: place.atEnd
    // Older messages may be had, and are wanted as soon as the first one here comes near.
    property bool hasOlder: false

    signal chosen(string key, string entry)
    signal olderWanted()

    // Those that have just come count.
    onHasOlderChanged: {
        list.forceLayout();
        place.call();
    }

    function toEnd() {
        place.toEnd();
    }
    function openMenu(key: string, item: Item) {
        menu.key = key;
        menu.show(item, menuFor(key));
    }

    ReadingPlace {
        id: place
        list: list
        barHeld: bar.pressed
        onDue: {
            pointer.look();
            list.lookForOlder();
        }
    }
    // Other messages than before: no place among them is known.
    Connections {
        target: messages.model
        function onModelReset() {
            place.toEnd();
        }
    }
    PointedRow {
        id: pointer
        list: list
    }
    ListView {
        id: list
        objectName: "messages"
        Accessible.role: Accessible.List
        Accessible.name: Texts.room_displayTabChat
        HeardRow { row: list.activeFocus ? list.currentItem : null }

        // Also where a few messages, or none, do not fill the list: it does not move.
        function lookForOlder() {
            if (messages.hasOlder && contentY - originY < height)
                messages.olderWanted();
        }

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

        onCurrentIndexChanged: place.sticks = currentIndex < 1
        onContentYChanged: lookForOlder()
        Keys.onUpPressed: currentIndex = Math.min(count - 1, currentIndex + 1)
        Keys.onDownPressed: currentIndex = Math.max(-1, currentIndex - 1)
        Keys.onReturnPressed: if (currentItem) messages.openMenu(currentItem.key, currentItem.anchor)
        Keys.onMenuPressed: if (currentItem) messages.openMenu(currentItem.key, currentItem.anchor)

        delegate: MessageRow {
            id: one
            width: list.width
            pointed: pointer.row === one
            meetingId: messages.meetingId
            myChatId: messages.myChatId
            current: ListView.isCurrentItem && list.activeFocus
            entries: (pointed || current) && !sending ? messages.menuFor(key) : []
            onMenuWanted: item => messages.openMenu(key, item)
            onReplyWanted: messages.chosen(key, "reply")
            onRetryWanted: messages.chosen(key, "again")
            onReadersWanted: item => readers.show(item, messages.readersFor(key))
        }

        // A finger that stops the list presses nothing in it. At an end it stands already, and
        // `moving` tells so late.
        MouseArea {
            anchors.fill: parent
            visible: LastInput.finger && list.moving && !list.atYBeginning && !list.atYEnd
        }
    }
    AnchoredMenu {
        id: menu

        property string key

        onSelected: value => messages.chosen(key, value)
    }
    ReadersPopup { id: readers }
}
