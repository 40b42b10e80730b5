import QtQuick
import Palvora.Frames
import Palvora.HomeActions
import Palvora.Pages.Meetings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The meetings of the open list under their days, the next one above them all; or why there are none.
Item {
    id: view

    required property MeetingsModel meetings
    required property HomeActions actions
    readonly property var emptyTexts: [Texts.dash_noUpcoming, Texts.meetings_noRecurring, Texts.meetings_noPrevious]

    signal chosen(var row)

    RowsView {
        readonly property int tab: view.meetings.tab

        anchors.fill: parent
        focus: true
        visible: !states.visible
        model: view.meetings.rows
        sectionRole: "day"
        spacing: Theme.spaceS
        hasMore: view.meetings.more
        loadingMore: view.meetings.reloading
        onMoreWanted: view.meetings.loadMore()
        // Each list begins with what is next, once its rows are there.
        onTabChanged: Qt.callLater(() => {
            if (list.count > 0)
                list.positionViewAtBeginning();
        })

        header: MeetingHighlight {
            width: ListView.view.width
            meetings: view.meetings
            actions: view.actions
            onClicked: view.chosen(meeting)
        }
        delegate: MeetingRowItem {
            width: ListView.view.width
            meetings: view.meetings
            actions: view.actions
            chosen: view.meetings.selected && rowKey === view.meetings.shown.rowKey
            onClicked: view.chosen(model)
        }
    }
    ListStates {
        id: states
        anchors.fill: parent
        visible: view.meetings.rows.count === 0 && !view.meetings.more
        list: view.meetings
        failedTitle: Texts.dash_errorLoading
        emptyIcon: "calendar-blank"
        emptyTitle: view.emptyTexts[view.meetings.tab] ?? ""
        unmatchedTitle: Texts.meetings_noMatches
        emptyText: view.meetings.tab === MeetingsModel.Previous ? "" : Texts.dash_noUpcomingSub
    }
}
