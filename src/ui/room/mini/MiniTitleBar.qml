import QtQuick
import Palvora.Pages.RoomMini
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// In place of the desktop's own title bar: moves the window, and gives it back its size.
Rectangle {
    id: bar

    required property string title
    property bool alarming: false

    signal exitRequested()

    height: 36
    color: Theme.miniBar

    WindowGrip {
        anchors.fill: parent
    }
    Row {
        anchors.left: parent.left
        anchors.leftMargin: 10
        anchors.verticalCenter: parent.verticalCenter
        spacing: Theme.spaceSign

        Picture {
            anchors.verticalCenter: parent.verticalCenter
            asset: "assets/brand/logomark.svg"
            height: 14
        }
        AppText {
            width: Math.min(Math.ceil(implicitWidth), bar.width - buttons.width - 44)
            text: bar.title
            color: bar.alarming ? Theme.attention : AppColors.primaryLight
            font.pixelSize: Theme.tinySize
            font.weight: Font.DemiBold
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
    }
    Row {
        id: buttons
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceXs
        anchors.verticalCenter: parent.verticalCenter

        Repeater {
            model: [
                { icon: "arrows-out", text: Texts.room_pictureInPicture },
                { icon: "x", text: Texts.commonClose }
            ]
            AppIconButton {
                required property var modelData
                iconName: modelData.icon
                iconSize: 15
                padding: Theme.spaceSign
                radius: 6
                ringGap: 0
                tint: Theme.colorInkSoft
                text: modelData.text
                onClicked: bar.exitRequested()
            }
        }
    }
}
