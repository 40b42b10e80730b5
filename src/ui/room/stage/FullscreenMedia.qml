import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The shared video over the whole screen.
FullscreenPage {
    id: page

    required property string title
    readonly property alias place: place

    contentItem: Item {
        Accessible.role: Accessible.Pane
        Accessible.name: page.title

        // A video's page that has the keyboard keeps all keys to itself.
        Shortcut {
            sequences: [StandardKey.Cancel]
            enabled: page.activeFocus
            onActivated: page.close()
        }
        Icon {
            id: sign
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceM
            anchors.verticalCenter: exit.verticalCenter
            name: "monitor-play"
            size: 18
            color: AppColors.primaryLight
        }
        AppText {
            anchors.left: sign.right
            anchors.leftMargin: Theme.spaceS
            anchors.right: exit.left
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: exit.verticalCenter
            text: page.title
            color: Theme.colorInk
            font.pixelSize: Theme.smallSize
            font.weight: Font.DemiBold
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
        }
        AppIconButton {
            id: exit
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceSign
            y: 4
            text: Texts.room_exitFullscreen
            iconName: "corners-in"
            tint: Theme.colorInk
            onClicked: page.close()
        }
        Item {
            id: place
            anchors.top: exit.bottom
            anchors.topMargin: Theme.spaceXs
            anchors.bottom: parent.bottom
            width: parent.width
        }
    }
}
