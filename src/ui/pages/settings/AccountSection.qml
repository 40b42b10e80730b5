import QtQuick
import Palvora.Navigation
import Palvora.Texts
import Palvora.Widgets

SectionCard {
    title: Texts.settings_sectionAccount

    AppListRow {
        width: parent.width
        iconName: "users"
        text: Texts.settingsContacts
        trailing: Icon {
            name: "caret-right"
            size: 16
        }
        onClicked: Navigator.push("/profile/contacts")
    }
    AppListRow {
        width: parent.width
        iconName: "trash"
        text: Texts.deleteAccountTitle
        trailing: Icon {
            name: "caret-right"
            size: 16
        }
        onClicked: Navigator.push("/profile/delete-account")
    }
}
