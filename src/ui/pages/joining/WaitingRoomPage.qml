import QtQuick
import Palvora.Forms
import Palvora.Pages.Joining
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

FormPage {
    id: page

    required property string meetingId

    title: Texts.room_waitingRoom
    titled: false
    framed: false
    // The ring around the sign stands over its edge.
    logoGap: low ? 40 : 64
    // One stray key would cost whoever waits his place.
    Keys.onEscapePressed: if (!model.waiting) model.leave()

    WaitingRoomModel {
        id: model
        meetingId: page.meetingId
    }
    RoomAhead {}

    Column {
        width: parent.width
        Unasked.matter: model.action
        // In a narrow window "Leave" lies where "Join" was pressed, perhaps long before.
        Component.onCompleted: Unasked.begin()

        StatusSign {
            anchors.horizontalCenter: parent.horizontalCenter
            name: model.iconName

            // Around the sign.
            Spinner {
                anchors.centerIn: parent
                size: 100
                visible: model.waiting
            }
        }
        AppText {
            width: parent.width
            topPadding: 36
            text: model.title
            font.pixelSize: Theme.headingSize
            font.weight: Font.Bold
            horizontalAlignment: Text.AlignHCenter
            Spoken.news: text + "\n" + model.text
        }
        AppText {
            width: parent.width
            topPadding: Theme.spaceS
            text: model.text
            soft: true
            lineHeight: Theme.lineHeight
            horizontalAlignment: Text.AlignHCenter
        }
        Item { width: 1; height: 32 }
        FormButton {
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(parent.width, 320)
            kind: model.leaves ? AppButton.Neutral : AppButton.Primary
            flat: true
            text: model.action
            grave: model.leaves
            busy: model.starting
            onClicked: model.act()
        }
        Item { width: 1; height: 12; visible: model.canLeaveBeside }
        FormButton {
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(parent.width, 320)
            visible: model.canLeaveBeside
            kind: AppButton.Neutral
            text: Texts.waitingLeave2
            grave: true
            onClicked: model.leave()
        }
    }

    footer: Column {
        width: parent.width
        visible: model.asksHostToSignIn
        spacing: Theme.spaceL

        AppDivider { width: parent.width }
        AppText {
            width: parent.width
            text: Texts.waiting_hostLoginPrompt
            soft: true
            horizontalAlignment: Text.AlignHCenter
        }
        AppButton {
            anchors.horizontalCenter: parent.horizontalCenter
            kind: AppButton.Text
            iconName: "sign-in"
            text: Texts.authSignIn
            onClicked: model.signIn()
        }
    }
}
