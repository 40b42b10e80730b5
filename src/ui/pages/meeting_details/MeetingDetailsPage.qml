import QtQuick
import Palvora.Frames
import Palvora.Navigation
import Palvora.Pages.MeetingDetails
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

PageFrame {
    id: page

    required property string meetingId

    title: Texts.meeting_detailsTitle
    home: "/meetings"
    loading: meeting.loading
    failure: meeting.failure
    onRetried: meeting.reload()
    tools: [
        AppIconButton {
            visible: page.hasContent
            iconName: "arrows-clockwise"
            text: Texts.commonRefresh
            onClicked: meeting.reload()
        },
        AppIconButton {
            visible: meeting.canEdit
            iconName: "pencil-simple"
            text: Texts.meeting_editMeeting
            onClicked: meeting.edit()
        }
    ]

    MeetingDetailsModel {
        id: meeting
        meetingId: page.meetingId
        onGone: page.leave()
        onMoved: number => {
            // The page's own names go with it.
            const navigator = Navigator;
            page.leave();
            navigator.open("/meetings/" + encodeURIComponent(number));
        }
    }
    Loader {
        width: parent.width
        sourceComponent: Theme.wide ? whole : brief
    }
    Component {
        id: whole
        WholeMeeting { details: meeting }
    }
    Component {
        id: brief
        BriefMeeting { details: meeting }
    }
}
