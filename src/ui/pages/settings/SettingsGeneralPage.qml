import QtQuick
import Palvora.Frames
import Palvora.Pages.Settings
import Palvora.Texts

PageFrame {
    title: Texts.settings_tabGeneral
    home: "/profile"

    SettingsFailure {}
    GeneralTab {}
}
