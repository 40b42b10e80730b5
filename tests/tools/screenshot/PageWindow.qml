import QtQuick
import Palvora.Navigation
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Window {
    visible: true
    color: Theme.page

    Item {
        anchors.fill: parent
        LayoutMirroring.enabled: Texts.rightToLeft
        LayoutMirroring.childrenInherit: true

        PageStack {
            anchors.fill: parent
            focus: true
        }
        AppOverlay {}
    }
}
