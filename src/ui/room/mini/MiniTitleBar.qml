import QtQuick
import QtQuick.Layouts
import Palvora.Pages.RoomMini
import Palvora.RoomKit
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// In place of the desktop's own title bar: moves the window, and gives it back its size.
Rectangle {
    id: bar

    required property string title
    property bool alarming: false
    required property string recordingIcon
    required property string recordingText  // empty while nobody records

    signal exitRequested()

    height: 36
    color: Theme.miniBar

    WindowGrip {
        anchors.fill: parent
    }
    RowLayout {
        anchors.left: parent.left
        anchors.leftMargin: 10
        anchors.right: buttons.left
        anchors.verticalCenter: parent.verticalCenter
        spacing: Theme.spaceSign

        Picture {
            asset: "assets/brand/logomark.svg"
            height: 14
        }
        RoomIcon {
            icon: bar.recordingIcon
            size: 14
            color: Theme.error
            visible: bar.recordingText !== ""
            Accessible.ignored: false
            Accessible.name: bar.recordingText
        }
        AppText {
            text: bar.recordingText
            // The sign says it, too, where something is wrong.
            visible: text !== "" && !bar.alarming
            color: Theme.colorInk
            font.pixelSize: Theme.tinySize
            font.weight: Font.DemiBold
            wrapMode: Text.NoWrap
            Accessible.ignored: true
        }
        AppText {
            Layout.fillWidth: true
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
