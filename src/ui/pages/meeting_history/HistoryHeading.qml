import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Item {
    id: heading

    required property string text

    signal refreshed()

    width: parent ? parent.width : 0
    height: 52

    AppText {
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceL
        anchors.verticalCenter: parent.verticalCenter
        text: heading.text
        font.pixelSize: Theme.labelSize
        font.weight: Font.DemiBold
        Accessible.role: Accessible.Heading
        Accessible.name: text
    }
    AppIconButton {
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter
        iconName: "arrows-clockwise"
        text: Texts.commonRefresh
        onClicked: heading.refreshed()
    }
}
