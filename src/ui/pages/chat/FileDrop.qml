import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Takes files that are dropped anywhere on the panel.
Item {
    id: place

    signal dropped(var files)

    DropArea {
        id: area
        anchors.fill: parent
        enabled: place.enabled
        keys: ["text/uri-list"]
        onDropped: drop => {
            drop.accept(Qt.CopyAction);
            // The keyboard is still with the program that the files come from.
            place.Window.window.requestActivate();
            place.dropped(drop.urls);
        }
    }
    Rectangle {
        anchors.fill: parent
        anchors.margins: Theme.spaceS
        visible: area.containsDrag
        radius: Theme.radiusCard
        color: Qt.alpha(Theme.page, 0.92)
        border.width: 2
        border.color: Theme.primary

        Column {
            anchors.centerIn: parent
            width: parent.width - 32
            spacing: Theme.spaceM

            Icon {
                anchors.horizontalCenter: parent.horizontalCenter
                name: "upload-simple"
                size: 36
                color: Theme.primary
            }
            AppText {
                width: parent.width
                text: Texts.chat_dropToSend
                font.weight: Font.DemiBold
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
}
