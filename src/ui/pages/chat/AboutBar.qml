import QtQuick
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The message that is answered or changed, above the text.
Rectangle {
    id: bar

    required property ComposerModel composer

    implicitHeight: texts.implicitHeight + 16
    radius: Theme.radius
    color: Theme.surface

    Icon {
        id: sign
        anchors.left: parent.left
        anchors.leftMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        name: bar.composer.about === "edit" ? "pencil-simple" : "arrow-bend-up-left"
        size: 16
        color: Theme.primary
    }
    Column {
        id: texts
        anchors.left: sign.right
        anchors.leftMargin: 10
        anchors.right: cross.left
        anchors.verticalCenter: parent.verticalCenter

        AppText {
            width: parent.width
            text: bar.composer.aboutTitle
            color: Theme.primary
            font.pixelSize: Theme.captionSize
            font.weight: Font.DemiBold
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
        AppText {
            width: parent.width
            visible: text !== ""
            text: bar.composer.aboutLine
            soft: true
            font.pixelSize: Theme.captionSize
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
    }
    AppIconButton {
        id: cross
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceXs
        anchors.verticalCenter: parent.verticalCenter
        iconName: "x"
        iconSize: 14
        text: Texts.commonCancel
        onClicked: bar.composer.endAbout()
    }
}
