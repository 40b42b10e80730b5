import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppListRow {
    id: row

    required property var contactId
    required property string name
    required property string email
    required property string initials
    required property string pictureUrl
    required property bool registered

    signal editWanted()
    signal removeWanted()

    text: name
    subtitle: text === email ? "" : email
    subtitleLines: 1
    onClicked: editWanted()
    leading: UserAvatar {
        radius: 20
        initials: row.initials
        pictureUrl: row.pictureUrl
    }
    trailing: Row {
        spacing: Theme.spaceS

        Icon {
            anchors.verticalCenter: parent.verticalCenter
            visible: row.registered
            name: "check-circle-fill"
            size: 18
            color: Theme.success
            Accessible.ignored: false
            Accessible.role: Accessible.Graphic
            Accessible.name: Texts.contactRegisteredTooltip

            HoverHandler { id: pointer }
            AppToolTip {
                text: Texts.contactRegisteredTooltip
                visible: pointer.hovered
            }
        }
        AnchoredMenuButton {
            entries: [
                { value: "edit", text: Texts.contactEditContact, icon: "pencil-simple" },
                { value: "delete", text: Texts.commonDelete, icon: "trash", danger: true }
            ]
            onSelected: value => value === "edit" ? row.editWanted() : row.removeWanted()
        }
    }
}
