import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Names a list of people and says how many there are.
Item {
    id: heading

    required property string text
    required property int count
    property string actionText

    signal actionClicked()

    width: parent ? parent.width : 0
    height: 32

    AppText {
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceL
        anchors.right: action.left
        anchors.verticalCenter: parent.verticalCenter
        text: heading.text + " (" + heading.count + ")"
        soft: true
        font.pixelSize: Theme.captionSize
        font.weight: Font.Medium
        elide: Text.ElideRight
        wrapMode: Text.NoWrap
        Accessible.role: Accessible.Heading
        Accessible.name: text
    }
    AppButton {
        id: action
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceXs
        anchors.verticalCenter: parent.verticalCenter
        kind: AppButton.Text
        font.pixelSize: Theme.captionSize
        verticalPadding: Theme.spaceXs
        width: visible ? implicitWidth : 0
        text: heading.actionText
        visible: text !== ""
        onClicked: heading.actionClicked()
    }
}
