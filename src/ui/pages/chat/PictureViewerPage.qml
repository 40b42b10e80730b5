import QtQuick
import Palvora.Pages.Chat
import Palvora.Theme
import Palvora.Widgets

// One picture, whole; the wheel and two fingers bring it nearer.
Item {
    id: page

    required property var attachment
    required property string meetingId

    function download() {
        file.download();
    }

    AttachmentModel {
        id: file
        meetingId: page.meetingId
        attachment: page.attachment
        eager: true
    }
    Image {
        id: picture
        width: page.width
        height: page.height
        source: WebPictures.source(file.viewUrl)
        fillMode: Image.PreserveAspectFit
        asynchronous: true
        Accessible.role: Accessible.Graphic
        Accessible.name: file.fileName

        WheelHandler {
            acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
            property: "scale"
            onWheel: picture.scale = Math.max(0.8, Math.min(4, picture.scale))
        }
        PinchHandler {
            minimumScale: 0.8
            maximumScale: 4
            minimumRotation: 0
            maximumRotation: 0
        }
        DragHandler { enabled: picture.scale > 1 }
    }
    Spinner {
        anchors.centerIn: parent
        color: Theme.colorInk
        visible: file.loading || picture.status === Image.Loading
    }
    Icon {
        anchors.centerIn: parent
        name: file.denied ? "lock" : "image"
        size: 48
        color: Theme.colorInkSoft
        visible: !file.loading && (file.denied || picture.status === Image.Error || file.viewUrl === "")
    }
}
