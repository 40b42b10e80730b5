import QtQuick
import QtQuick.Templates as T
import Palvora.Pages.Joining
import Palvora.Theme
import Palvora.Widgets

// Hangs below the field while it has the keyboard, and leaves that there: the arrows choose, Enter
// takes.
PlainPopup {
    id: menu

    property alias typed: model.typed
    readonly property bool hasChoice: visible && list.currentIndex >= 0
    // Whatever is typed.
    readonly property bool hasMeetings: model.any

    signal chosen(string meetingId, string guestName)

    // Shows nothing when there is nothing to choose.
    function offer() {
        if (model.meetings.count > 0)
            open();
    }
    function take() {
        list.currentItem.take();
    }
    function step(by: int) {
        if (!visible)
            offer();
        else
            list.currentIndex = (list.currentIndex + by + list.count) % list.count;
    }

    RecentMeetingsMenuModel { id: model }

    y: parent.height + Theme.spaceXs
    width: Math.min(parent.width, 420)
    height: Math.min(list.contentHeight + 2 * padding, 260)
    visible: false
    margins: Theme.spaceS
    padding: Theme.spaceXs
    closePolicy: T.Popup.CloseOnPressOutsideParent
    onAboutToShow: list.currentIndex = -1

    // Nothing fits any more.
    Connections {
        target: model.meetings
        function onCountChanged() {
            if (model.meetings.count === 0)
                menu.close();
        }
    }

    contentItem: ListView {
        id: list
        model: model.meetings
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: AppScrollBar {}
        HeardRow { row: menu.opened ? list.currentItem : null }

        delegate: T.ItemDelegate {
            id: row

            required property int index
            required property string title
            required property string meetingId
            required property string guestName

            function take() {
                menu.close();
                menu.chosen(meetingId, guestName);
            }

            width: ListView.view.width
            height: column.height + 2 * Theme.spaceS
            focusPolicy: Qt.NoFocus
            text: title !== "" ? title + ", " + meetingId : meetingId
            Accessible.name: text
            onClicked: take()

            Column {
                id: column
                x: Theme.spaceM
                y: Theme.spaceS
                width: parent.width - 2 * x

                AppText {
                    width: parent.width
                    visible: text !== ""
                    text: row.title
                    font.weight: Font.Medium
                    wrapMode: Text.NoWrap
                    elide: Text.ElideRight
                }
                AppText {
                    width: parent.width
                    text: row.meetingId
                    soft: true
                    font.pixelSize: Theme.smallSize
                    wrapMode: Text.NoWrap
                    elide: Text.ElideRight
                }
            }
            background: Rectangle {
                radius: Theme.radiusS
                color: row.hovered || row.ListView.isCurrentItem ? Theme.hover : "transparent"
            }
            HandCursor {}
        }
    }
    background: PopupSurface {}
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.quick }
    }
}
