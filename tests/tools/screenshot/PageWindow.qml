import QtQuick
import Palvora.Pages.Shell
import Palvora.Theme

Window {
    property bool dark: false

    visible: true
    Theme.ofMeeting: dark

    AppFrame {
        anchors.fill: parent
    }
}
