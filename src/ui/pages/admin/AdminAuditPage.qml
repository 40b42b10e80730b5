import QtQuick
import Palvora.Frames
import Palvora.Pages.Admin
import Palvora.Texts

PageFrame {
    id: page

    title: Texts.adminAudit
    home: "/home"
    scrolling: false

    AdminAuditSection {
        anchors.fill: parent
        anchors.margins: page.margin
    }
}
