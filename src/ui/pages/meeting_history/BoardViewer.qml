import QtQuick
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A whiteboard over the whole window, to pan and to come nearer.
Loader {
    id: viewer

    signal downloadWanted(string key)

    function show(picture: string, key: string) {
        active = true;
        item.picture = picture;
        item.key = key;
        item.open();
    }

    active: false
    sourceComponent: FullScreenPopup {
        id: sheet

        property string picture
        property string key

        title: Texts.room_whiteboardBanner
        onOpened: board.scale = 1

        Image {
            id: board
            width: parent.width
            height: parent.height
            source: sheet.picture
            fillMode: Image.PreserveAspectFit
            Accessible.role: Accessible.Graphic
            Accessible.name: Texts.room_whiteboardBanner

            WheelHandler {
                acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
                property: "scale"
                onWheel: board.scale = Math.max(0.5, Math.min(6, board.scale))
            }
            PinchHandler {
                minimumScale: 0.5
                maximumScale: 6
                minimumRotation: 0
                maximumRotation: 0
            }
            DragHandler {}
        }
        AppIconButton {
            anchors.right: parent.right
            anchors.top: parent.top
            anchors.margins: Theme.spaceL
            anchors.rightMargin: 72
            iconName: "download-simple"
            iconSize: 24
            tint: Theme.colorInk
            fill: Theme.pictureDim
            text: Texts.meeting_whiteboardDownloadImage
            onClicked: viewer.downloadWanted(sheet.key)
        }
    }
}
