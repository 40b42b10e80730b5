import QtQuick
import Palvora.Pages.Settings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Column {
    width: parent ? parent.width : 0
    spacing: Theme.spaceXl

    RegionSection {}
    SectionCard {
        title: Texts.settings_notification
        SettingSwitches { group: AccountSwitches.Notifications }
    }
    AccountSection {}
}
