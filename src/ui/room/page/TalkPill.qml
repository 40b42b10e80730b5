import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Says that the held space bar keeps the microphone open.
TopNotice {
    // Clicks go through it.
    enabled: false
    x: parent ? Math.round((parent.width - width) / 2) : 0
    y: 12
    width: contentItem.implicitWidth + 28
    height: contentItem.implicitHeight + 16
    horizontalPadding: 14
    verticalPadding: Theme.spaceS

    background: Rectangle {
        radius: height / 2
        color: Theme.error
    }
    contentItem: Row {
        spacing: Theme.spaceSign
        Spoken.news: Texts.room_pushToTalkOnAir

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
        }
    }
}
