import QtQuick
import Palvora.Frames
import Palvora.Pages.Settings
import Palvora.Texts
import Palvora.Theme

PageFrame {
    title: Texts.settings_tabGeneral
    home: "/profile"

    Column {
        width: parent.width
        spacing: Theme.spaceXl

        SettingsFailure {}
        GeneralTab {}
    }
}
