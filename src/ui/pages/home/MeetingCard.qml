import QtQuick
import Palvora.HomeActions
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// One of the next meetings in a narrow window: pressed, it opens; its button enters it.
Pressable {
    id: card

    required property string meetingUuid
    required property string title
    required property string joinId
    required property string day
    required property string startTime
    required property bool mine
    required property bool running
    required property HomeActions actions

    readonly property string when: day + " • " + startTime
    readonly property string number: Texts.room_meetingId + ": \u2066" + grouped(joinId) + "\u2069"

    // Personal numbers are read in fours.
    function grouped(id: string): string {
        const plain = id.replace(/\s/g, "");
        return plain.length < 16 ? plain : plain.replace(/(.{4})(?=.)/g, "$1 ");
    }

    text: title
    radius: Theme.radiusDialog
    padding: Theme.spaceL
    implicitHeight: contentItem.implicitHeight + 2 * padding
    Accessible.description: when + ", " + number
    onClicked: actions.openMeeting(meetingUuid)

    contentItem: Item {
        implicitHeight: lines.height

        Column {
            id: lines
            anchors.left: parent.left
            anchors.right: enter.left
            anchors.rightMargin: Theme.spaceL
            spacing: Theme.spaceXs

            OutsideText {
                width: parent.width
                written: card.title
                font.pixelSize: Theme.labelSize
                font.weight: Font.DemiBold
            }
            AppText {
                width: parent.width
                text: card.when
                soft: true
            }
            AppText {
                width: parent.width
                text: card.number
                soft: true
                font.pixelSize: Theme.captionSize
            }
        }
        AppIconButton {
            id: enter
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            padding: 10
            radius: width / 2
            iconName: card.mine ? "video-camera-fill" : "plus-bold"
            tint: Theme.colorInk
            fill: card.mine ? Theme.tileBlue : Theme.tileGreen
            text: card.mine && !card.running ? Texts.room_startMeeting : Texts.commonJoin
            onClicked: {
                if (card.mine && !card.running)
                    card.actions.startMeeting(card.meetingUuid);
                else
                    card.actions.joinMeeting(card.meetingUuid);
            }
        }
    }
    background: CardGround { control: card }
}
