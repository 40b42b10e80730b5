import QtQuick
import Palvora.Invite
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Who is invited to a meeting that exists. What is done here takes effect at once.
SectionCard {
    id: card

    required property string meetingId

    InvitedPeopleModel {
        id: people
        meetingId: card.meetingId
    }
    Item {
        width: parent.width
        height: 56

        AppText {
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceL
            anchors.verticalCenter: parent.verticalCenter
            text: Texts.meeting_participantsSection
            font.weight: Font.DemiBold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AppButton {
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            kind: AppButton.Text
            iconName: "user-plus"
            text: Texts.commonAdd
            enabled: !people.busy
            onClicked: people.add()
        }
    }
    AppText {
        width: parent.width
        padding: Theme.spaceL
        visible: people.rows.count === 0
        text: Texts.meeting_noParticipants
        soft: true
    }
    CardRows {
        model: people.rows
        delegate: AppListRow {
            id: person

            required property int index
            required property var model

            width: ListView.view.width
            interactive: false
            AppDivider { x: Theme.spaceL; width: parent.width - 2 * x; visible: person.index > 0 }
            text: model.label
            subtitle: model.address !== model.label ? model.address : ""
            leading: UserAvatar {
                radius: 16
                initials: person.model.initials
                pictureUrl: person.model.pictureUrl
            }
            trailing: AppIconButton {
                iconName: "x"
                iconSize: 16
                tint: Theme.errorText
                text: Texts.meeting_removeParticipant
                enabled: !people.busy
                onClicked: people.remove(person.model.personId)
            }
        }
    }
}
