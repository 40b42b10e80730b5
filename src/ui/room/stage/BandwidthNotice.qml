import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Says why a shared screen is blurred.
Rectangle {
    id: notice

    required property bool shown

    implicitHeight: words.height + 16
    radius: Theme.radius
    color: Theme.pictureText
    opacity: shown ? 1 : 0
    visible: opacity > 0
    Behavior on opacity { NumberAnimation { duration: Theme.slow } }

    Icon {
        id: sign
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceM
        anchors.verticalCenter: parent.verticalCenter
        name: "wifi-slash"
        size: 16
        color: Theme.attention
    }
    AppText {
        id: words
        anchors.left: sign.right
        anchors.right: parent.right
        anchors.leftMargin: Theme.spaceS
        anchors.rightMargin: Theme.spaceM
        anchors.verticalCenter: parent.verticalCenter
        text: Texts.room_screenShareLowBandwidth
        color: Theme.colorInk
        font.pixelSize: Theme.captionSize
        lineHeight: 1.4
    }
}
