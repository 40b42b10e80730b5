import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A meeting's dark page, ready for the dialog.
Window {
    visible: true
    color: content.Theme.page
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true

    Item {
        id: content
        anchors.fill: parent
        Theme.ofMeeting: true
    }
    AppOverlay { page: content }
}
