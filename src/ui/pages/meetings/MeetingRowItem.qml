import QtQuick
import Palvora.HomeActions
import Palvora.Pages.Meetings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A meeting of the lists. The buttons at its end do what one does most; the rest is in a menu.
Pressable {
    id: row

    required property var model
    required property string rowKey
    required property string title
    required property string when
    required property string people
    required property string role
    required property bool recurring
    required property MeetingsModel meetings
    required property HomeActions actions
    property bool chosen: false

    implicitHeight: contentItem.implicitHeight + 2 * Theme.spaceM
    horizontalPadding: Theme.spaceL
    verticalPadding: Theme.spaceM
    radius: Theme.radiusCard
    ringGap: -2
    text: title
    Accessible.description: when + ", " + role + ", " + people
    Accessible.selected: chosen

    contentItem: Item {
        implicitHeight: Math.max(lines.height, buttons.height)

        MeetingSign {
            id: sign
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
        }
        Column {
            id: lines
            anchors.left: sign.right
            anchors.leftMargin: Theme.spaceM
            anchors.right: buttons.left
            anchors.rightMargin: Theme.spaceM
            anchors.verticalCenter: parent.verticalCenter
            spacing: Theme.spaceXs

            Item {
                width: parent.width
                height: name.height

                OutsideText {
                    id: name
                    anchors.left: parent.left
                    width: Math.min(implicitWidth, parent.width - (badge.visible ? badge.width + Theme.spaceS : 0))
                    written: row.title
                    font.weight: Font.DemiBold
                }
                AppBadge {
                    id: badge
                    anchors.left: name.right
                    anchors.leftMargin: Theme.spaceS
                    anchors.verticalCenter: parent.verticalCenter
                    visible: row.recurring && row.meetings.narrow
                    text: Texts.meeting_recurringBadge
                }
            }
            AppText {
                width: parent.width
                text: row.when
                soft: true
                font.pixelSize: Theme.smallSize
            }
            Row {
                anchors.left: parent.left
                spacing: Theme.spaceSign

                AppText {
                    text: row.role
                    color: Theme.primary
                    font.pixelSize: Theme.smallSize
                    font.weight: Font.Medium
                }
                AppText {
                    text: "•"
                    soft: true
                    Accessible.ignored: true
                    font.pixelSize: Theme.smallSize
                }
                AppText {
                    text: row.people
                    soft: true
                    font.pixelSize: Theme.smallSize
                }
            }
        }
        Loader {
            id: buttons
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            sourceComponent: row.meetings.narrow ? one : all
        }
        Component {
            id: all
            RowButtons {
                meeting: row.model
                meetings: row.meetings
                actions: row.actions
            }
        }
        Component {
            id: one
            EnterButton {
                meeting: row.model
                actions: row.actions
            }
        }
    }
    background: CardGround {
        control: row
        chosen: row.chosen
    }
}
