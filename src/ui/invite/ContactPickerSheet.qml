import QtQuick
import Palvora.Invite
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Contacts to tick and a box for other addresses.
AppModal {
    id: sheet

    // Who is ticked at first.
    property alias addresses: people.addresses

    function add() {
        if (people.addAddress(field.text))
            field.text = "";
    }

    title: Texts.contactInviteParticipants
    unsaved: people.unsaved || field.text.trim() !== ""
    body: Texts.contactSelectedCount(people.count)

    ContactPickerModel {
        id: people
    }
    Row {
        width: parent.width
        spacing: Theme.spaceS

        AppTextField {
            id: field
            width: parent.width - plus.width - parent.spacing
            focus: true
            iconName: "at"
            placeholderText: Texts.contactInviteByEmailHint
            inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoPredictiveText
            onAccepted: sheet.add()
            Keys.onReturnPressed: {}
            Keys.onEnterPressed: {}
        }
        AppIconButton {
            id: plus
            anchors.verticalCenter: parent.verticalCenter
            padding: Theme.spaceM
            radius: width / 2
            fill: Theme.primary
            tint: Theme.primaryInk
            iconName: "plus"
            text: Texts.contactAddEmailTooltip
            onClicked: sheet.add()
        }
    }
    Item { width: 1; height: Theme.spaceM }
    Item {
        width: parent.width
        height: 300

        AppText {
            anchors.centerIn: parent
            width: parent.width
            text: Texts.contactPickerEmpty
            visible: list.list.count === 0
            soft: true
            lineHeight: Theme.lineHeight
            horizontalAlignment: Text.AlignHCenter
        }
        RowsView {
            id: list
            anchors.fill: parent
            model: people.rows

            delegate: AppListRow {
                id: row

                required property int index
                required property string name
                required property string note
                required property string initials
                required property string picture
                required property bool registered
                required property bool ticked

                width: ListView.view.width
                horizontalPadding: Theme.spaceS
                text: name
                subtitle: note
                Accessible.role: Accessible.CheckBox
                Accessible.checkable: true
                Accessible.checked: ticked
                onClicked: people.toggle(index)

                leading: UserAvatar { radius: 18; initials: row.initials; pictureUrl: row.picture }
                trailing: Row {
                    spacing: Theme.spaceS
                    Icon {
                        anchors.verticalCenter: parent.verticalCenter
                        name: "shield-check"
                        size: 16
                        color: Theme.success
                        visible: row.registered
                    }
                    AppCheckBox {
                        checked: row.ticked
                        focusPolicy: Qt.NoFocus
                        enabled: false
                        opacity: 1
                        Accessible.ignored: true
                    }
                }
            }
        }
    }

    actions: [
        AppModalSecondaryButton {
            onClicked: sheet.finished(undefined)
        },
        AppModalPrimaryButton {
            text: Texts.commonDone
            onClicked: if (field.text.trim() === "" || people.addAddress(field.text)) sheet.finished(people.answer())
        }
    ]
}
