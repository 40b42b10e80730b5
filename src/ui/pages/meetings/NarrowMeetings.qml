import QtQuick
import Palvora.HomeActions
import Palvora.Pages.Meetings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Two lists behind tabs, narrowed in a sheet.
FocusScope {
    id: view

    required property MeetingsModel meetings
    required property HomeActions actions

    focus: true

    Rectangle {
        id: bar
        width: parent.width
        height: 56
        color: Theme.surface

        AppIconButton {
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            iconName: "calendar-plus"
            iconSize: 22
            tint: Theme.primary
            text: Texts.meeting_scheduleMeeting
            onClicked: view.actions.scheduleMeeting()
        }
        AppText {
            anchors.centerIn: parent
            text: Texts.dash_meetings
            font.pixelSize: Theme.titleSize
            font.weight: Font.DemiBold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AppIconButton {
            anchors.right: filter.left
            anchors.verticalCenter: parent.verticalCenter
            iconName: "arrows-clockwise"
            iconSize: 22
            tint: Theme.text
            text: Texts.commonRefresh
            onClicked: view.meetings.reload()
        }
        AppIconButton {
            id: filter
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            iconName: "funnel-simple"
            iconSize: 22
            tint: view.meetings.filtered ? Theme.primary : Theme.text
            text: Texts.meetings_filterTitle
            onClicked: sheet.open()
        }
    }
    FilterSheet {
        id: sheet
        meetings: view.meetings
    }
    AppTabs {
        id: tabs
        anchors.top: bar.bottom
        x: Theme.spaceL
        width: parent.width - 2 * x
        labels: [Texts.dash_tabUpcoming, Texts.meeting_recurringBadge]
        onChosen: index => view.meetings.tab = index

        Binding on currentIndex {
            value: view.meetings.tab
        }
    }
    AppProgressBar {
        anchors.top: tabs.bottom
        width: parent.width
        height: 2
        visible: view.meetings.reloading
        indeterminate: true
    }
    MeetingList {
        anchors.top: tabs.bottom
        anchors.topMargin: Theme.spaceM
        anchors.bottom: parent.bottom
        x: Theme.spaceL
        width: parent.width - 2 * x
        focus: true
        meetings: view.meetings
        actions: view.actions
        onChosen: row => view.actions.openMeeting(row.meetingUuid)
    }
}
