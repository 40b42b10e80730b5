import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The settings cannot be opened: says so, because nothing would work.
Rectangle {
    required property string reason

    color: Theme.page
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true

    ErrorStateView {
        anchors.fill: parent
        title: Texts.home_actionFailed
        message: parent.reason
        actionLabel: Texts.commonClose
        onAction: Window.window.close()
    }
}
