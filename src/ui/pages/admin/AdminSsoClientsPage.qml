import QtQuick
import Palvora.Frames
import Palvora.Pages.Admin
import Palvora.Texts

PageFrame {
    id: page

    title: Texts.adminSsoClients
    home: "/home"
    scrolling: false

    AdminSsoClientsSection {
        anchors.fill: parent
        anchors.margins: page.margin
    }
}
