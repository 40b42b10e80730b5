import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What can be done with the message under the pointer.
Rectangle {
    id: actions

    property bool canReply: false
    property bool hasMenu: false

    signal replyWanted()
    signal menuWanted(var item)

    width: row.width + 4
    height: 28
    radius: Theme.radius
    color: Theme.surface
    border.width: 1
    border.color: Theme.borderStrong

    Row {
        id: row
        anchors.centerIn: parent

        AppIconButton {
            visible: actions.canReply
            padding: Theme.spaceXs
            iconName: "arrow-bend-up-left"
            iconSize: 16
            text: Texts.chat_reply
            focusPolicy: Qt.NoFocus
            onClicked: actions.replyWanted()
        }
        AppIconButton {
            id: more
            visible: actions.hasMenu
            padding: Theme.spaceXs
            iconName: "dots-three-bold"
            iconSize: 16
            text: Texts.commonMore
            focusPolicy: Qt.NoFocus
            onClicked: actions.menuWanted(more)
        }
    }
}
