import QtQuick
import Palvora.Media
import Palvora.Pages.RoomStage
import Palvora.RoomKit
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Somebody's shared screen. It can be enlarged up to four times and moved about.
Item {
    id: view

    required property sharedScreen screen
    required property bool scaleToFit
    property real radius: 12
    property real zoom: 1
    // What stands in the corner before the sharer's hand.
    property real handInset: 8

    signal tapped()
    signal doubleTapped()

    // Enlarges around a point, which stays where it is.
    function zoomAt(point: point, factor: real) {
        const next = Math.min(4, Math.max(1, zoom * factor));
        const growth = next / zoom;
        picture.x = bounded(point.x - (point.x - picture.x) * growth, width, next);
        picture.y = bounded(point.y - (point.y - picture.y) * growth, height, next);
        zoom = next;
    }
    function bounded(position: real, length: real, scale: real): real {
        return Math.min(0, Math.max(length - length * scale, position));
    }

    clip: zoom > 1
    onWidthChanged: picture.x = bounded(picture.x, width, zoom)
    onHeightChanged: picture.y = bounded(picture.y, height, zoom)
    Accessible.role: Accessible.Graphic
    Accessible.name: Texts.room_sharesScreen(screen.name)

    Rectangle {
        anchors.fill: parent
        radius: view.radius
        color: Theme.roomTile
    }
    VideoView {
        id: picture
        width: view.width * view.zoom
        height: view.height * view.zoom
        radius: view.zoom > 1 ? 0 : view.radius
        source: view.screen.video
        fillMode: view.scaleToFit ? VideoView.Fit : VideoView.Crop
    }
    Column {
        anchors.centerIn: parent
        width: parent.width - 24
        spacing: Theme.spaceM
        visible: !picture.hasPicture

        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "monitor-arrow-up"
            size: 48
            color: Theme.colorInkFaint
        }
        AppText {
            width: parent.width
            text: view.screen.isLocal ? Texts.room_presentingOwnScreen : view.screen.encrypted ? Texts.room_tileEncrypted : Texts.room_noScreenShare
            color: Theme.colorInkSoft
            horizontalAlignment: Text.AlignHCenter
        }
    }
    Rectangle {
        anchors.left: parent.left
        anchors.leftMargin: view.handInset
        y: 9
        width: 26
        height: 26
        radius: 13
        visible: view.screen.handRaised && !view.screen.isLocal && picture.hasPicture
        color: Theme.attention
        RoomIcon {
            anchors.centerIn: parent
            icon: "assets/icons/room/hand_raise.svg"
            size: 14
            color: Theme.cautionInk
        }
    }

    TapHandler {
        onSingleTapped: view.tapped()
        onDoubleTapped: view.doubleTapped()
    }
    WheelHandler {
        enabled: picture.hasPicture
        acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
        onWheel: event => view.zoomAt(Qt.point(event.x, event.y), Math.pow(2, event.angleDelta.y / 480))
    }
    PinchHandler {
        property real last: 1

        enabled: picture.hasPicture
        target: null
        onActiveChanged: last = 1
        onActiveScaleChanged: {
            view.zoomAt(centroid.position, activeScale / last);
            last = activeScale;
        }
    }
    DragHandler {
        property point start

        enabled: view.zoom > 1
        target: null
        onActiveChanged: if (active) start = Qt.point(picture.x, picture.y)
        onActiveTranslationChanged: {
            if (!active)
                return;
            picture.x = view.bounded(start.x + activeTranslation.x, view.width, view.zoom);
            picture.y = view.bounded(start.y + activeTranslation.y, view.height, view.zoom);
        }
    }
}
