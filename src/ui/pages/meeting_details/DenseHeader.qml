import QtQuick
import Palvora.Pages.MeetingDetails
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What a meeting is called, how it stands, and what can be done. The buttons go below the title
// where it would have no room.
Item {
    id: header

    required property MeetingDetailsModel details

    readonly property var shownButtons: Array.from(buttons.children).filter(button => button.visible)
    readonly property real wanted: shownButtons.reduce((sum, button) => sum + button.width + buttons.spacing, 0)
    readonly property bool below: width - wanted < 280

    implicitHeight: below ? heading.height + Theme.spaceM + buttons.height : Math.max(heading.height, buttons.height)

    Item {
        id: heading

        readonly property real room: header.below ? header.width : header.width - header.wanted - Theme.spaceM

        anchors.left: parent.left
        y: header.below ? 0 : (header.height - height) / 2
        width: room
        height: title.height

        OutsideText {
            id: title
            anchors.left: parent.left
            width: Math.min(implicitWidth, heading.room - state.width - Theme.spaceM)
            written: header.details.title
            font.pixelSize: Theme.headingSize
            font.weight: Font.DemiBold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AppBadge {
            id: state
            anchors.left: title.right
            anchors.leftMargin: Theme.spaceM
            anchors.verticalCenter: parent.verticalCenter
            text: header.details.expired ? Texts.meeting_statusExpired : header.details.statusText
            tone: header.details.expired ? AppBadge.Danger
                : header.details.statusTone === "info" ? AppBadge.Info
                : header.details.statusTone === "success" ? AppBadge.Success : AppBadge.Danger
        }
    }
    Flow {
        id: buttons
        anchors.right: parent.right
        anchors.bottom: parent.bottom
        width: header.below ? header.width : header.wanted - spacing
        spacing: Theme.spaceS

        AppButton {
            visible: header.details.canStart || header.details.canJoin
            compact: true
            iconName: "video-camera"
            text: header.details.canStart ? Texts.meeting_startMeeting : Texts.meeting_joinMeeting
            onClicked: header.details.canStart ? header.details.begin() : header.details.join()
        }
        AppButton {
            visible: header.details.scheduled
            compact: true
            kind: AppButton.Neutral
            text: Texts.commonCopyLink
            onClicked: header.details.copyLink()
        }
        AppButton {
            id: more
            visible: choices.all.length > 0
            compact: true
            kind: AppButton.Neutral
            iconName: "dots-three-bold"
            text: Texts.commonMore
            menuOpen: menu.visible
            Accessible.role: Accessible.ButtonMenu
            onClicked: menu.show(more, choices.all)
        }
    }
    MeetingChoices {
        id: choices
        details: header.details
    }
    AnchoredMenu {
        id: menu
        onSelected: action => action()
    }
}
