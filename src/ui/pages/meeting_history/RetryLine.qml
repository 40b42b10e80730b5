import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A part of a page that could not be loaded.
Item {
    id: line

    required property string text

    signal retried()

    width: parent ? parent.width : 0
    height: 52

    Icon {
        id: sign
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceL
        anchors.verticalCenter: parent.verticalCenter
        name: "warning-circle"
        color: Theme.errorText
    }
    AppText {
        anchors.left: sign.right
        anchors.leftMargin: Theme.spaceM
        anchors.right: again.left
        anchors.verticalCenter: parent.verticalCenter
        text: line.text
        font.pixelSize: Theme.smallSize
    }
    AppButton {
        id: again
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter
        kind: AppButton.Text
        text: Texts.commonRetry
        onClicked: line.retried()
    }
}
