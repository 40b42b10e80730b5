import QtQuick
import Palvora.Pages.MeetingDetails
import Palvora.Pages.MeetingHistory
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A meeting in a wide window: everything about it.
Column {
    id: view

    required property MeetingDetailsModel details

    spacing: Theme.spaceL

    Item {
        width: parent.width
        height: Math.max(title.height, menu.height)

        OutsideText {
            id: title
            anchors.left: parent.left
            anchors.right: menu.left
            anchors.verticalCenter: parent.verticalCenter
            written: view.details.title
            font.pixelSize: Theme.headingSize
            font.weight: Font.Bold
            wrapMode: Text.Wrap
            maximumLineCount: 3
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AnchoredMenuButton {
            id: menu
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            visible: view.details.canEdit
            entries: [
                { value: "edit", text: Texts.meeting_editMeeting, icon: "pencil-simple" },
                { value: "delete", text: Texts.meeting_deleteMeeting, icon: "trash", danger: true }
            ]
            onSelected: value => value === "edit" ? view.details.edit() : view.details.remove()
        }
    }
    AppText {
        width: parent.width
        visible: text !== ""
        text: view.details.description
        soft: true
    }
    StatusLine {
        width: parent.width
        details: view.details
    }
    Column {
        width: parent.width
        spacing: Theme.spaceS
        visible: view.details.canStart || view.details.canJoin || view.details.expired

        AppButton {
            width: parent.width
            visible: view.details.canStart
            iconName: "play"
            text: Texts.meeting_startMeeting
            onClicked: view.details.begin()
        }
        AppButton {
            width: parent.width
            visible: view.details.canJoin
            iconName: "video-camera"
            text: Texts.meeting_joinMeeting
            onClicked: view.details.join()
        }
        AppButton {
            width: parent.width
            visible: view.details.canEnd
            kind: AppButton.Danger
            busy: view.details.busy
            iconName: "stop-circle"
            text: Texts.meeting_endMeeting
            onClicked: view.details.end()
        }
        Rectangle {
            width: parent.width
            height: 44
            radius: Theme.radius
            color: Theme.field
            visible: view.details.expired

            AppText {
                anchors.centerIn: parent
                text: Texts.meeting_statusExpired
                soft: true
                font.weight: Font.DemiBold
            }
        }
    }
    SectionCard {
        Repeater {
            model: view.details.facts
            FactLine { details: view.details }
        }
    }
    SectionCard {
        title: Texts.meeting_settings
        Repeater {
            model: view.details.settings
            FactLine { details: view.details }
        }
    }
    PastSessions {
        width: parent.width
        meetingId: view.details.meetingId
        isHost: view.details.isHost
    }
    InvitedPeople {
        width: parent.width
        details: view.details
    }
    Row {
        id: shares

        readonly property real share: (width - 2 * spacing) / 3

        width: parent.width
        spacing: Theme.spaceS
        visible: view.details.canShare

        component ShareButton: AppButton {
            width: shares.share
            compact: true
            kind: AppButton.Neutral
        }
        ShareButton {
            iconName: "share-network"
            text: Texts.meeting_shareLink
            onClicked: view.details.sendInvitation()
        }
        ShareButton {
            iconName: "copy"
            text: Texts.chat_copy
            onClicked: view.details.copyInvitation()
        }
        ShareButton {
            iconName: "qr-code"
            text: Texts.meeting_showQr
            onClicked: view.details.showCode()
        }
    }
}
