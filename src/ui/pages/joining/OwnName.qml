import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Under which name one enters, on the own picture as in the meeting.
Rectangle {
    id: tag

    required property string name

    anchors.left: parent.left
    anchors.top: parent.top
    anchors.margins: 10
    width: Math.min(label.implicitWidth + 16, parent.width - 20)
    height: 28
    radius: Theme.radius
    color: Theme.pictureText
    visible: name !== ""

    AppText {
        id: label
        anchors.centerIn: parent
        width: tag.width - 16
        text: tag.name
        color: Theme.colorInk
        font.pixelSize: Theme.captionSize
        wrapMode: Text.NoWrap
        elide: Text.ElideRight
    }
}
