import QtQuick
import Palvora.HomeActions
import Palvora.Pages.Meetings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The meetings of the open list under their days, the next one above them all; or why there are none.
Item {
    id: list

    required property MeetingsModel meetings
    required property HomeActions actions
    readonly property var emptyTexts: [Texts.dash_noUpcoming, Texts.meetings_noRecurring, Texts.meetings_noPrevious]

    signal chosen(var row)

    RowsView {
        anchors.fill: parent
        focus: true
        visible: list.meetings.rows.count > 0
        model: list.meetings.rows
        sectionRole: "day"
        spacing: Theme.spaceS
        hasMore: list.meetings.more
        loadingMore: list.meetings.reloading
        onMoreWanted: list.meetings.loadMore()

        header: MeetingHighlight {
            width: ListView.view.width
            meetings: list.meetings
            actions: list.actions
            onClicked: list.chosen(meeting)
        }
        delegate: MeetingRowItem {
            width: ListView.view.width
            meetings: list.meetings
            actions: list.actions
            chosen: list.meetings.selected && rowKey === list.meetings.shown.rowKey
            onClicked: list.chosen(model)
        }
    }
    Loader {
        anchors.fill: parent
        active: list.meetings.rows.count === 0
        sourceComponent: list.meetings.failure !== "" ? failed : list.meetings.loading ? loading : nothing
    }
    Component {
        id: loading
        LoadingStateView { title: Texts.commonLoading }
    }
    Component {
        id: failed
        ErrorStateView {
            title: Texts.dash_errorLoading
            message: list.meetings.failure
            actionLabel: Texts.commonRetry
            onAction: list.meetings.reload()
        }
    }
    Component {
        id: nothing
        EmptyStateView {
            iconName: "calendar-blank"
            title: list.emptyTexts[list.meetings.tab] ?? ""
            message: list.meetings.tab === MeetingsModel.Previous ? "" : Texts.dash_noUpcomingSub
        }
    }
}
