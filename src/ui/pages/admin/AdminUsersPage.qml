import QtQuick
import Palvora.Frames
import Palvora.Pages.Admin
import Palvora.Texts

PageFrame {
    id: page

    title: Texts.adminUsers
    home: "/home"
    scrolling: false

    AdminUsersSection {
        anchors.fill: parent
        anchors.margins: page.margin
        searchesService: true
        searchHint: Texts.adminSearchUsers
    }
}
