import QtQuick
import Palvora.HomeActions
import Palvora.Pages.Home
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The own room, from which others are invited.
AppDialog {
    id: sheet

    required property HomeModel home
    required property HomeActions actions

    AppModal {
        title: Texts.home_personalMeetingRoom
        body: Texts.home_shareIdToInviteSheet
        onFinished: sheet.close()

        Column {
            width: parent.width
            spacing: Theme.spaceL

            Rectangle {
                width: parent.width
                height: number.height + 2 * Theme.spaceM
                radius: Theme.radiusCard
                color: Theme.field
                border.width: 1
                border.color: Theme.border

                Column {
                    id: number
                    x: Theme.spaceL
                    y: Theme.spaceM
                    width: parent.width - 2 * x
                    spacing: Theme.spaceXs

                    Item {
                        width: parent.width
                        height: copy.height

                        AppText {
                            anchors.verticalCenter: parent.verticalCenter
                            anchors.left: parent.left
                            text: Texts.room_meetingId
                            soft: true
                            font.pixelSize: Theme.smallSize
                        }
                        AppButton {
                            id: copy
                            anchors.right: parent.right
                            kind: AppButton.Text
                            iconName: "copy"
                            text: Texts.chat_copy
                            onClicked: sheet.actions.copyMeetingId()
                        }
                    }
                    AppText {
                        LayoutMirroring.enabled: false
                        width: parent.width
                        text: sheet.home.personalMeetingId
                        font.pixelSize: Theme.headingSize
                        font.weight: Font.Bold
                        fontSizeMode: Text.HorizontalFit
                        wrapMode: Text.NoWrap
                        horizontalAlignment: Text.AlignHCenter
                    }
                }
            }
            AppButton {
                width: parent.width
                iconName: "video-camera-fill"
                text: Texts.meeting_startMeeting
                onClicked: {
                    sheet.close();
                    sheet.actions.startPersonalRoom();
                }
            }
            Column {
                width: parent.width

                AppListRow {
                    width: parent.width
                    iconName: "paper-plane-tilt"
                    text: Texts.homeSendInvitation
                    onClicked: {
                        sheet.close();
                        sheet.actions.sendInvitation();
                    }
                }
                AppListRow {
                    width: parent.width
                    iconName: "gear-six"
                    text: Texts.home_meetingRoomSettings
                    onClicked: {
                        sheet.close();
                        sheet.actions.openPersonalRoom();
                    }
                }
            }
        }
    }
}
