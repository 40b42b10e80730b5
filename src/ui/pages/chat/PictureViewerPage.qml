import QtQuick
import Palvora.Pages.Chat
import Palvora.Theme
import Palvora.Widgets

// One picture, whole; the wheel and two fingers bring it nearer.
Item {
    id: page

    required property var attachment
    required property string meetingId

    readonly property bool seen: visible && ListView.isCurrentItem
    // How far the picture can be moved without leaving a gap beside it.
    readonly property real reachX: Math.max(0, (picture.paintedWidth * picture.scale - width) / 2)
    readonly property real reachY: Math.max(0, (picture.paintedHeight * picture.scale - height) / 2)

    function download() {
        file.download();
    }
    // What is at this place stays there.
    function zoom(factor: real, at: point) {
        const before = picture.scale;
        picture.scale = Math.max(0.8, Math.min(4, before * factor));
        const ratio = picture.scale / before;
        const moved = (place, now) => place - (place - now) * ratio;
        picture.x = Math.max(-reachX, Math.min(reachX, moved(at.x - width / 2, picture.x)));
        picture.y = Math.max(-reachY, Math.min(reachY, moved(at.y - height / 2, picture.y)));
    }

    clip: true
    onSeenChanged: {
        if (seen)
            return;
        picture.scale = 1;
        picture.x = picture.y = 0;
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
        onStatusChanged: if (status === Image.Error) file.askAnew()
        Accessible.role: Accessible.Graphic
        Accessible.name: file.fileName
    }
    WheelHandler {
        acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
        onWheel: event => page.zoom(Math.pow(1.15, event.angleDelta.y / 120), Qt.point(event.x, event.y))
    }
    PinchHandler {
        property real before: 1

        target: null
        onActiveChanged: before = 1
        onActiveScaleChanged: {
            page.zoom(activeScale / before, centroid.position);
            before = activeScale;
        }
    }
    DragHandler {
        target: picture
        enabled: picture.scale > 1
        xAxis { minimum: -page.reachX; maximum: page.reachX }
        yAxis { minimum: -page.reachY; maximum: page.reachY }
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
