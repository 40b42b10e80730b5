import QtQuick
import Palvora.Texts
import Palvora.Widgets

// Says why a shared screen is blurred.
Rectangle {
    id: notice

    required property bool shown

    implicitHeight: words.height + 16
    radius: 8
    color: "#B8000000"
    opacity: shown ? 1 : 0
    visible: opacity > 0
    Behavior on opacity { NumberAnimation { duration: 200 } }

    Icon {
        id: sign
        anchors.left: parent.left
        anchors.leftMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        name: "wifi-slash"
        size: 16
        color: "#FDB139"
    }
    AppText {
        id: words
        anchors.left: sign.right
        anchors.right: parent.right
        anchors.leftMargin: 8
        anchors.rightMargin: 12
        anchors.verticalCenter: parent.verticalCenter
        text: Texts.room_screenShareLowBandwidth
        color: "#FFFFFF"
        font.pixelSize: 12
        lineHeight: 1.4
    }
}
