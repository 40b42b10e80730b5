import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Window {
    id: window

    required property bool dark
    required property int scroll
    required property string show
    readonly property ThemeColors colors: dark ? Theme.dark : Theme

    visible: true
    color: colors.page
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true
    title: Texts.appTitle("Palvora")

    Item {
        anchors.fill: parent
        Flickable {
            anchors.fill: parent
            contentHeight: page.height + 64
            contentY: window.scroll
            T.ScrollBar.vertical: AppScrollBar { colors: window.colors }

            GalleryPage {
                id: page
                x: 32
                y: 32
                width: parent.width - 64
                colors: window.colors
                show: window.show
            }
        }
        AppOverlay {}
    }
}
