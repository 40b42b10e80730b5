import QtQuick
import Palvora.Pages.Shell
import Palvora.Theme

Window {
    property bool dark: false

    visible: true
    Theme.isDark: dark

    AppFrame {
        anchors.fill: parent
    }
}
