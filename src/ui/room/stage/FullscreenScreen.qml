import QtQuick
import Palvora.Pages.RoomStage
import Palvora.Texts
import Palvora.Theme

// Somebody's shared screen and nothing else. Its controls go after a while and come with a tap.
FullscreenPage {
    id: page

    required property string identity

    contentItem: Item {
        Accessible.role: Accessible.Pane
        Accessible.name: Texts.room_sharesScreen(model.screen.name)

        ScreenShareView {
            anchors.fill: parent
            radius: 0
            screen: model.screen
            scaleToFit: model.scaleToFit
            onTapped: {
                controls.shown = !controls.shown;
                hide.restart();
            }
            onDoubleTapped: page.close()
        }
        Item {
            id: controls
            property bool shown: true

            anchors.fill: parent
            enabled: shown
            opacity: shown ? 1 : 0
            Behavior on opacity { NumberAnimation { duration: Theme.slow } }

            StageButton {
                anchors.right: parent.right
                anchors.top: parent.top
                anchors.margins: Theme.spaceM
                text: Texts.room_exitFullscreen
                iconName: "corners-in"
                iconSize: 24
                onClicked: page.close()
            }
            StageBanner {
                anchors.left: parent.left
                anchors.right: parent.right
                anchors.bottom: parent.bottom
                anchors.margins: Theme.spaceM
                height: 40
                icon: "monitor-arrow-up"
                tint: Theme.secondary
                text: Texts.room_sharesScreen(model.screen.name)
            }
        }
        Timer {
            id: hide
            running: true
            interval: 3000
            onTriggered: controls.shown = false
        }
        SharedScreenModel {
            id: model
            identity: page.identity
            onEnded: page.close()
        }
    }
}
