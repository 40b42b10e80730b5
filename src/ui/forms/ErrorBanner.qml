import QtQuick
import Palvora.Theme
import Palvora.Widgets

// What the service said when it refused the whole form.
Rectangle {
    property string text

    implicitHeight: note.height + 24
    radius: Theme.radiusCard
    color: Theme.errorSoft
    visible: text !== ""
    Spoken.news: text

    Icon {
        id: sign
        anchors.left: parent.left
        anchors.leftMargin: 13
        y: 12
        name: "warning-circle"
        color: Theme.error
    }
    AppText {
        id: note
        anchors.left: sign.right
        anchors.leftMargin: 10
        anchors.right: parent.right
        anchors.rightMargin: 13
        y: 12
        text: parent.text
        color: Theme.errorText
        lineHeight: 1.3
    }
}
