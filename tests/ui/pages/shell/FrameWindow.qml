import QtQuick
import Palvora.Pages.Shell

// The program's window as it is, without its host.
Window {
    visible: true

    AppFrame {
        anchors.fill: parent
    }
}
