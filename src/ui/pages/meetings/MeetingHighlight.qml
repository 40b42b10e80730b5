import QtQuick
import Palvora.HomeActions
import Palvora.Pages.Meetings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The next meeting, or the last one, above the list.
Pressable {
    id: card

    required property MeetingsModel meetings
    required property HomeActions actions
    readonly property var meeting: meetings.highlight
    readonly property bool there: meeting.rowKey !== undefined

    Unasked.matter: meeting.rowKey
    visible: there
    height: there ? contentItem.implicitHeight + 2 * Theme.spaceL : 0
    // A list that shows its beginning shows it also when this grows.
    onHeightChanged: Qt.callLater(() => {
        const list = ListView.view;
        if (there && list?.contentY <= list?.originY + height)
            list.positionViewAtBeginning();
    })
    padding: Theme.spaceL
    radius: Theme.radiusDialog
    ringGap: -2
    text: meeting.title ?? ""
    Accessible.description: (meeting.hours ?? "") + " " + (meeting.startsIn ?? "")

    contentItem: Item {
        implicitHeight: Math.max(lines.height, buttons.height)

        MeetingSign {
            id: sign
            anchors.verticalCenter: parent.verticalCenter
            anchors.left: parent.left
        }
        Column {
            id: lines
            anchors.left: sign.right
            anchors.leftMargin: Theme.spaceM
            anchors.right: buttons.left
            anchors.rightMargin: Theme.spaceM
            anchors.verticalCenter: parent.verticalCenter
            spacing: Theme.spaceXs

            AppText {
                width: parent.width
                text: card.meeting.past ? Texts.meetings_immediateLast : Texts.meetings_immediateNext
                color: Theme.warning
                font.pixelSize: Theme.smallSize
                font.weight: Font.DemiBold
            }
            OutsideText {
                width: parent.width
                written: card.meeting.title ?? ""
                font.pixelSize: Theme.labelSize
                font.weight: Font.DemiBold
            }
            Flow {
                width: parent.width
                spacing: Theme.spaceS
                visible: card.there && !card.meeting.past

                AppText {
                    text: card.meeting.hours ?? ""
                    soft: true
                    font.pixelSize: Theme.smallSize
                }
                AppText {
                    text: card.meeting.startsIn ?? ""
                    visible: text !== ""
                    color: Theme.primary
                    font.pixelSize: Theme.smallSize
                    font.weight: Font.Medium
                }
            }
        }
        RowButtons {
            id: buttons
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            meeting: card.meeting
            meetings: card.meetings
            actions: card.actions
            brief: true
        }
    }
    background: CardGround {
        control: card
        color: Theme.warningSoft
    }
}
