import QtQuick
import Palvora.Pages.Room
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What stands in place of the people: joining, refused, lost or on the way back.
Item {
    id: message

    required property MeetingRoomModel room

    readonly property bool waits: room.messageKind === MeetingRoomModel.Joining || room.messageKind === MeetingRoomModel.Reconnecting
    readonly property string sign: {
        switch (room.messageKind) {
        case MeetingRoomModel.Ended:
            return "phone-disconnect";
        case MeetingRoomModel.Offline:
            return "wifi-slash";
        default:
            return "warning-circle";
        }
    }

    Unasked.matter: room.messageKind
    // Whoever closes the chat with it just as the meeting is given up does not mean to leave.
    Keys.onEscapePressed: event => event.accepted = message.Unasked.fresh
    Spoken.news: room.messageTitle + "\n" + room.messageText
    Spoken.counts: true

    Column {
        anchors.centerIn: parent
        width: Math.min(440, parent.width - 64)

        Item {
            width: parent.width
            height: 64

            Icon {
                anchors.centerIn: parent
                name: message.sign
                size: 64
                color: Theme.textSoft
                visible: !message.waits
            }
            Spinner {
                anchors.centerIn: parent
                size: 44
                color: Theme.textSoft
                visible: message.waits
            }
        }
        AppText {
            width: parent.width
            topPadding: Theme.spaceL
            text: message.room.messageTitle
            font.pixelSize: Theme.titleSize
            font.weight: Font.DemiBold
            horizontalAlignment: Text.AlignHCenter
        }
        AppText {
            width: parent.width
            topPadding: Theme.spaceS
            text: message.room.messageText
            soft: true
            lineHeight: 1.35
            horizontalAlignment: Text.AlignHCenter
        }
        Item { width: 1; height: 20 }
        AppButton {
            anchors.horizontalCenter: parent.horizontalCenter
            kind: AppButton.Secondary
            compact: true
            text: Texts.room_rejoin
            visible: message.room.canRejoin
            onClicked: message.room.rejoin()
        }
        Item { width: 1; height: 4 }
        AppButton {
            anchors.horizontalCenter: parent.horizontalCenter
            kind: AppButton.Text
            text: Texts.room_leaveMeeting
            visible: message.room.canLeave
            onClicked: message.room.leave()
        }
    }
}
