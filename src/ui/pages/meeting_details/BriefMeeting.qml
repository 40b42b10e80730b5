import QtQuick
import Palvora.Pages.MeetingDetails
import Palvora.Pages.MeetingHistory
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A meeting in a narrow window: when, with whom, and the way in.
Column {
    id: view

    required property MeetingDetailsModel details

    spacing: Theme.spaceL

    AppCard {
        width: parent.width
        raised: false
        padding: Theme.spaceL

        Rectangle {
            id: sign
            width: 48
            height: 48
            radius: Theme.radiusCard
            color: Theme.primarySoft
            x: Texts.rightToLeft ? parent.width - width : 0

            Icon {
                anchors.centerIn: parent
                name: "users-three"
                size: 24
                color: Theme.primary
            }
        }
        Column {
            anchors.left: parent.left
            anchors.leftMargin: sign.width + Theme.spaceM
            anchors.right: parent.right
            spacing: Theme.spaceXs

            OutsideText {
                width: parent.width
                written: view.details.title
                font.pixelSize: Theme.labelSize
                font.weight: Font.DemiBold
                wrapMode: Text.Wrap
                maximumLineCount: 2
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            AppText {
                width: parent.width
                text: view.details.when
                soft: true
                font.pixelSize: Theme.smallSize
            }
        }
    }
    SectionCard {
        Repeater {
            model: view.details.briefFacts

            Item {
                id: fact

                required property var modelData

                width: parent ? parent.width : 0
                height: Math.max(48, value.implicitHeight + 2 * Theme.spaceM)

                AppText {
                    id: label
                    anchors.left: parent.left
                    anchors.leftMargin: Theme.spaceL
                    anchors.verticalCenter: parent.verticalCenter
                    text: fact.modelData.label
                    soft: true
                }
                AppText {
                    id: value
                    anchors.left: label.right
                    anchors.leftMargin: Theme.spaceL
                    anchors.right: parent.right
                    anchors.rightMargin: Theme.spaceL
                    anchors.verticalCenter: parent.verticalCenter
                    text: fact.modelData.value
                    font.weight: Font.Medium
                    horizontalAlignment: Text.AlignRight
                }
            }
        }
    }
    AppButton {
        width: parent.width
        iconName: "video-camera"
        text: view.details.canEdit ? Texts.meeting_startMeeting : Texts.room_join
        onClicked: view.details.join()
    }
    AppButton {
        width: parent.width
        kind: AppButton.Secondary
        iconName: "link"
        text: Texts.commonCopyLink
        onClicked: view.details.copyLink()
    }
    PastSessions {
        width: parent.width
        meetingId: view.details.meetingId
        isHost: view.details.isHost
    }
}
