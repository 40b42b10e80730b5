import QtQuick
import Palvora.Invite
import Palvora.Pages.MeetingDetails
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Who is invited; the host adds and removes people.
SectionCard {
    id: section

    required property MeetingDetailsModel details

    readonly property InvitedPeopleModel people: InvitedPeopleModel {
        meetingId: section.details.meetingId
    }

    Item {
        width: parent.width
        height: 56

        AppText {
            id: heading
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceL
            anchors.verticalCenter: parent.verticalCenter
            text: Texts.meeting_participantsSection
            font.pixelSize: Theme.labelSize
            font.weight: Font.DemiBold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AppBadge {
            anchors.left: heading.right
            anchors.leftMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            tone: AppBadge.Info
            text: section.people.rows.count
        }
        AppButton {
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            visible: section.details.canManagePeople
            kind: AppButton.Text
            iconName: "user-plus"
            text: Texts.commonAdd
            enabled: !section.people.busy
            onClicked: section.people.add()
        }
    }
    Item {
        width: parent.width
        height: 96
        visible: section.people.rows.count === 0

        Column {
            anchors.centerIn: parent
            spacing: Theme.spaceS

            Icon {
                anchors.horizontalCenter: parent.horizontalCenter
                name: "users"
                size: 28
                color: Theme.textHint
            }
            AppText {
                text: Texts.meeting_noParticipants
                soft: true
            }
        }
    }
    CardRows {
        model: section.people.rows
        delegate: AppListRow {
            id: person

            required property int index
            required property var model

            width: ListView.view.width
            interactive: false
            AppDivider { x: Theme.spaceL; width: parent.width - 2 * x; visible: person.index > 0 }
            text: model.label
            subtitle: model.role
            leading: UserAvatar {
                radius: 20
                initials: person.model.initials
                pictureUrl: person.model.pictureUrl
                backgroundColor: person.model.leads ? Theme.primary : Theme.field
                foregroundColor: person.model.leads ? Theme.primaryInk : Theme.text
            }
            trailing: AnchoredMenuButton {
                visible: section.details.canManagePeople && !person.model.leads
                entries: [{ value: "remove", text: Texts.commonRemove, icon: "user-minus", danger: true }]
                onSelected: section.people.remove(person.model.personId)
            }
        }
    }
}
