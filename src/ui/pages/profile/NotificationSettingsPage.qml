import QtQuick
import Palvora.Frames
import Palvora.Pages.Settings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

PageFrame {
    title: Texts.nav_notifications
    home: "/profile"

    Column {
        width: parent.width
        spacing: Theme.spaceXl

        SettingsFailure {}
        SectionCard {
            SettingSwitches { group: AccountSwitches.NotificationsPage }
        }
    }
}
