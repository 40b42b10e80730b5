import QtQuick
import Palvora.Frames
import Palvora.Pages.Meetings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

PageFrame {
    id: page

    title: Texts.recent_title
    home: "/home"
    scrolling: false
    list: recent
    failure: recent.failed ? Texts.recentFailedToLoad : ""
    emptyIcon: "clock-counter-clockwise"
    emptyTitle: Texts.recentNoRecent
    emptyText: Texts.recent_emptySub
    emptyAction: Texts.recent_joinAMeeting
    onEmptyActionChosen: recent.join()
    tools: AppIconButton {
        visible: page.hasContent
        iconName: "broom"
        text: Texts.recent_clearHistory
        onClicked: recent.clear()
    }

    RecentMeetingsModel { id: recent }

    RowsView {
        x: (parent.width - width) / 2
        y: page.margin
        width: Math.min(parent.width - 2 * page.margin, page.maximumWidth)
        height: parent.height - y
        focus: true
        spacing: Theme.spaceS
        model: recent.rows

        delegate: RecentMeetingItem {
            width: ListView.view.width
            onClicked: recent.open(meetingUuid)
            onCopyWanted: recent.copyId(displayId)
        }
    }
}
