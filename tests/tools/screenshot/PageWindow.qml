import QtQuick
import Palvora.Pages.Shell

Window {
    visible: true

    AppFrame {
        anchors.fill: parent
    }
}
