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

    readonly property MeetingChoices choices: MeetingChoices { details: view.details }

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
            entries: view.choices.changing
            onSelected: action => action()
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

        width: parent.width
        spacing: Theme.spaceS
        visible: view.details.canShare

        Repeater {
            model: view.choices.sharing

            AppButton {
                required property var modelData

                width: (shares.width - 2 * shares.spacing) / 3
                compact: true
                kind: AppButton.Neutral
                iconName: modelData.icon
                text: modelData.text
                onClicked: modelData.value()
            }
        }
    }
}
