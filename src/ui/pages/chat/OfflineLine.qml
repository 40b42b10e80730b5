import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Says that the line is down, once that lasts; messages wait meanwhile.
Item {
    id: line

    implicitHeight: settled ? row.implicitHeight + 12 : 0
    clip: true

    property bool settled: false

    onVisibleChanged: settled = false
    Timer {
        interval: 1500
        running: line.visible && !line.settled
        onTriggered: line.settled = true
    }
    Rectangle {
        anchors.fill: parent
        color: Theme.warningSoft
    }
    Row {
        id: row
        anchors.centerIn: parent
        spacing: Theme.spaceS

        Spinner {
            size: 14
            color: Theme.warning
            visible: line.settled
            anchors.verticalCenter: parent.verticalCenter
        }
        AppText {
            visible: line.settled
            text: Texts.room_reconnectingEllipsis
            font.pixelSize: Theme.smallSize
            color: Theme.warning
        }
    }
}
