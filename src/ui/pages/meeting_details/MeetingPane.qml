import QtQuick
import Palvora.Frames
import Palvora.Pages.MeetingDetails
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// One meeting as a part of another page, which gives it a place and says which:
//
//   MeetingPane {
//       anchors.fill: parent
//       meetingId: list.chosen
//   }
//
// It loads and scrolls by itself, and fits columns of any width. Without an id it is empty.
Item {
    id: pane

    required property string meetingId
    property real margin: Theme.spaceL

    // The meeting was deleted here.
    signal gone()

    // The own room stays in sight when it gets another number.
    property string shown
    onMeetingIdChanged: shown = meetingId
    Component.onCompleted: shown = meetingId

    function clear() {
        shown = "";
        gone();
    }

    // Each meeting begins anew.
    Repeater {
        model: pane.shown === "" ? [] : [pane.shown]

        Item {
            id: place

            required property string modelData

            anchors.fill: parent

            MeetingDetailsModel {
                id: meeting
                meetingId: place.modelData
                onMoved: number => pane.shown = number
                onGone: pane.clear()
            }
            PageScroll {
                id: view
                anchors.fill: parent
                clip: true
                contentHeight: content.height + 2 * pane.margin

                Loader {
                    id: content
                    x: pane.margin
                    y: pane.margin
                    width: view.width - 2 * x
                    active: !meeting.loading && meeting.failure === ""
                    sourceComponent: DenseMeeting { details: meeting }
                }
            }
            LoadingStateView {
                anchors.fill: parent
                visible: meeting.loading
                title: Texts.commonLoading
            }
            ErrorStateView {
                anchors.fill: parent
                visible: meeting.failure !== ""
                title: Texts.meeting_errorLoading
                message: meeting.failure
                actionLabel: Texts.commonRetry
                onAction: meeting.reload()
            }
        }
    }
}
