import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The message that was pinned last.
Item {
    id: banner

    // {id, title, by, line}
    required property var pinned
    property bool canUnpin: false

    signal unpin(var id)

    implicitHeight: texts.implicitHeight + 18

    Rectangle {
        anchors.fill: parent
        color: Theme.primarySoft
    }
    Icon {
        id: sign
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceL
        anchors.verticalCenter: parent.verticalCenter
        name: "push-pin-fill"
        size: 16
        color: Theme.primary
    }
    Column {
        id: texts
        anchors.left: parent.left
        anchors.leftMargin: 42
        anchors.right: parent.right
        anchors.rightMargin: banner.canUnpin ? 48 : 16
        anchors.verticalCenter: parent.verticalCenter
        spacing: Theme.spaceXxs

        AppText {
            width: parent.width
            text: (banner.pinned.title ?? "") + (banner.pinned.by ? "  " + banner.pinned.by : "")
            color: Theme.primary
            font.pixelSize: Theme.captionSize
            font.weight: Font.DemiBold
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
        AppText {
            width: parent.width
            text: banner.pinned.line ?? ""
            font.pixelSize: Theme.smallSize
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
    }
    AppIconButton {
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceS
        anchors.verticalCenter: parent.verticalCenter
        visible: banner.canUnpin
        iconName: "push-pin-slash"
        iconSize: 16
        text: Texts.chat_unpin
        onClicked: banner.unpin(banner.pinned.id)
    }
}
