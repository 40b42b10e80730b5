import QtQuick
import Palvora.Frames
import Palvora.HomeActions
import Palvora.Navigation
import Palvora.Pages.Home
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The next few meetings in a table, with what can be done with each.
AppCard {
    id: card

    required property HomeModel home
    required property HomeActions actions

    padding: 0
    radius: 28
    // The first load and the empty card are as high as a few rows, so that little moves.
    implicitHeight: head.height + (table.visible ? table.implicitHeight + Theme.spaceS : 264)

    Item {
        id: head
        width: parent.width
        height: 64

        AppText {
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceXl
            anchors.verticalCenter: parent.verticalCenter
            text: Texts.home_upcomingMeeting
            font.pixelSize: Theme.titleSize
            font.weight: Font.DemiBold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AppLink {
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceXl
            anchors.verticalCenter: parent.verticalCenter
            text: Texts.home_viewAll
            onClicked: Navigator.go("/meetings")
        }
    }
    AppTable {
        id: table
        objectName: "upcoming"
        Accessible.name: Texts.home_upcomingMeeting
        anchors.top: head.bottom
        x: Theme.spaceM
        width: parent.width - 2 * x
        height: implicitHeight
        visible: card.home.rows.count > 0
        sorting: false
        model: card.home.rows
        columns: [
            TableColumn {
                title: Texts.home_meetingRoomName
                role: "title"
            },
            TableColumn {
                title: Texts.home_dateAndTime
                role: "day"
                noteRole: "hours"
            },
            TableColumn {
                title: Texts.room_meetingId
                minimumWidth: 190
                cell: Row {
                    spacing: Theme.spaceXs

                    AppText {
                        anchors.verticalCenter: parent.verticalCenter
                        width: Math.min(implicitWidth, room - copy.width - parent.spacing)
                        text: "\u2066" + row.joinId + "\u2069"
                        wrapMode: Text.NoWrap
                        elide: Text.ElideRight
                    }
                    AppIconButton {
                        id: copy
                        anchors.verticalCenter: parent.verticalCenter
                        iconName: "copy"
                        iconSize: 16
                        text: Texts.home_copyId
                        onClicked: card.actions.copyText(row.joinId, Texts.meeting_meetingIdCopied)
                    }
                }
            },
            TableColumn {
                title: Texts.home_action
                fixedWidth: 112
                cell: MeetingButtons {
                    meeting: row
                    actions: card.actions
                }
            }
        ]
    }
    ListStates {
        anchors.top: head.bottom
        anchors.bottom: parent.bottom
        width: parent.width
        visible: !table.visible
        list: card.home
        emptyIcon: "calendar-blank"
        emptyTitle: Texts.dash_noUpcoming
        emptyText: Texts.dash_noUpcomingSub
    }
}
