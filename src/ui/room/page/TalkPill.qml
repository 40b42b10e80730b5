import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Says that the held space bar keeps the microphone open.
Rectangle {
    width: row.width + 28
    height: row.height + 16
    radius: height / 2
    color: Theme.error
    Accessible.role: Accessible.AlertMessage
    Accessible.name: Texts.room_pushToTalkOnAir

    Row {
        id: row
        anchors.centerIn: parent
        spacing: Theme.spaceSign

        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: "microphone"
            size: 16
            color: Theme.colorInk
        }
        AppText {
            text: Texts.room_pushToTalkOnAir
            color: Theme.colorInk
            font.pixelSize: Theme.captionSize
            font.weight: Font.DemiBold
            wrapMode: Text.NoWrap
            Accessible.ignored: true
        }
    }
}
