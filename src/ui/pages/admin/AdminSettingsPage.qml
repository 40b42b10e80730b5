import QtQuick
import Palvora.Frames
import Palvora.Pages.Admin
import Palvora.Texts

PageFrame {
    id: page

    title: Texts.adminSystemSettings
    home: "/home"
    scrolling: false
    unsaved: section.unsaved

    AdminSettingsSection {
        id: section
        anchors.fill: parent
        anchors.margins: page.margin
    }
}
