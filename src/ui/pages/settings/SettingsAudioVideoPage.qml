import QtQuick
import Palvora.Frames
import Palvora.Pages.Settings
import Palvora.Texts

PageFrame {
    title: Texts.settings_tabAudioVideo
    home: "/profile"

    AudioVideoTab {}
}
