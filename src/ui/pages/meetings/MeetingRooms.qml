import QtQuick
import Palvora.Frames
import Palvora.HomeActions
import Palvora.Pages.Meetings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The wide page: the lists behind tabs, and at the side all about one meeting.
FocusScope {
    id: rooms

    required property MeetingsModel meetings
    required property HomeActions actions

    readonly property bool personal: meetings.tab === MeetingsModel.PersonalRoom
    // Without room for it, a meeting's details open by themselves.
    readonly property bool roomy: width >= 820
    readonly property bool detailed: roomy && !personal

    focus: true

    Item {
        id: main
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceXxl
        anchors.right: details.left
        anchors.rightMargin: Theme.spaceXxl
        height: parent.height

        Item {
            id: content
            x: (parent.width - width) / 2
            width: Math.min(parent.width, 922)
            height: parent.height

            PageHeading {
                id: head
                y: Theme.spaceXl
                title: Texts.meetings_roomsTitle

                AppButton {
                    compact: true
                    iconName: "calendar-plus"
                    text: Texts.meeting_scheduleMeeting
                    onClicked: rooms.actions.scheduleMeeting()
                }
            }
            AppTabs {
                id: tabs
                anchors.top: head.bottom
                anchors.topMargin: Theme.spaceM
                width: parent.width
                labels: [Texts.dash_tabUpcoming, Texts.meeting_recurringBadge, Texts.meetings_tabPrevious,
                    Texts.home_personalMeetingRoom]
                onChosen: index => rooms.meetings.tab = index

                Binding on currentIndex {
                    value: rooms.meetings.tab
                }
            }
            AppProgressBar {
                anchors.top: tabs.bottom
                width: parent.width
                height: 2
                visible: rooms.meetings.reloading
                indeterminate: true
            }
            Loader {
                anchors.top: tabs.bottom
                anchors.bottom: parent.bottom
                width: parent.width
                focus: true
                sourceComponent: rooms.personal ? room : list
            }
        }
    }
    Component {
        id: list
        FocusScope {
            MeetingFilters {
                id: filters
                y: Theme.spaceL
                width: parent.width
                meetings: rooms.meetings
            }
            MeetingList {
                anchors.top: filters.bottom
                anchors.topMargin: Theme.spaceL
                anchors.bottom: parent.bottom
                width: parent.width
                focus: true
                meetings: rooms.meetings
                actions: rooms.actions
                onChosen: row => {
                    if (rooms.detailed)
                        rooms.meetings.select(row.rowKey);
                    else
                        rooms.actions.openMeeting(row.meetingUuid);
                }
            }
        }
    }
    Component {
        id: room
        Loader {
            source: Qt.resolvedUrl("../PersonalRoom/PersonalRoomTab.qml")
        }
    }
    MeetingPanel {
        id: details
        anchors.right: parent.right
        // It keeps its place beside the own room, so that the tabs stay where they are.
        width: rooms.roomy ? 298 : 0
        height: parent.height
        visible: rooms.detailed
        meetings: rooms.meetings
        actions: rooms.actions
    }
}
