import QtQuick
import Palvora.Frames
import Palvora.Pages.Settings
import Palvora.Texts
import Palvora.Widgets

PageFrame {
    title: Texts.settings_notification
    home: "/profile"

    SettingsFailure {}
    SectionCard {
        SettingSwitches { group: AccountSwitches.NotificationsPage }
    }
}
