import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A photo behind a round window: it is moved and brought nearer until the right part is in it.
FocusScope {
    id: view

    property alias source: photo.source
    readonly property alias status: photo.status
    // What is in the window, in fractions of the photo.
    readonly property rect part: Qt.rect(-photo.x / photo.width, -photo.y / photo.height,
                                         side / photo.width, side / photo.height)

    readonly property real side: frame.width
    property real zoom: 1
    // The point of the photo in the middle of the window.
    property point middle: Qt.point(0.5, 0.5)

    function clamp(value: real, length: real): real {
        const half = side / 2 / length;
        return Math.max(half, Math.min(1 - half, value));
    }
    function place(x: real, y: real) {
        middle = Qt.point(clamp(x, photo.width), clamp(y, photo.height));
    }
    function move(dx: real, dy: real) {
        place(middle.x - dx / photo.width, middle.y - dy / photo.height);
    }
    function bringNearer(factor: real) {
        zoom = Math.max(1, Math.min(4, zoom * factor));
    }

    implicitHeight: frame.height + slider.height + Theme.spaceM
    onZoomChanged: place(middle.x, middle.y)

    Rectangle {
        id: frame

        property bool visualFocus: false

        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width, 300)
        height: width
        color: Theme.pictureBlank
        clip: true
        activeFocusOnTab: true
        focus: true
        onActiveFocusChanged: visualFocus = activeFocus && LastInput.focusReason() === Qt.TabFocusReason
        Accessible.role: Accessible.Graphic
        Accessible.name: Texts.profileCropTitle
        Keys.onLeftPressed: view.move(12, 0)
        Keys.onRightPressed: view.move(-12, 0)
        Keys.onUpPressed: view.move(0, 12)
        Keys.onDownPressed: view.move(0, -12)
        Keys.onPressed: event => {
            if (event.text === "+" || event.text === "-") {
                view.bringNearer(event.text === "+" ? 1.1 : 1 / 1.1);
                event.accepted = true;
            }
        }

        Image {
            id: photo

            readonly property real shape: implicitHeight > 0 ? implicitWidth / implicitHeight : 1

            width: view.side * view.zoom * Math.max(1, shape)
            height: view.side * view.zoom * Math.max(1, 1 / shape)
            x: view.side / 2 - view.middle.x * width
            y: view.side / 2 - view.middle.y * height
            sourceSize: Qt.size(1200, 1200)
            asynchronous: true
            onStatusChanged: view.place(0.5, 0.5)
        }
        // Darkens the corners, which nobody will see.
        Rectangle {
            anchors.centerIn: parent
            width: parent.width * 1.5
            height: width
            radius: width / 2
            color: "transparent"
            border.width: (width - parent.width) / 2
            border.color: Theme.pictureDim
        }
        Spinner {
            anchors.centerIn: parent
            visible: photo.status === Image.Loading
        }
        DragHandler {
            property point before

            target: null
            onActiveChanged: before = Qt.point(0, 0)
            onActiveTranslationChanged: {
                view.move(activeTranslation.x - before.x, activeTranslation.y - before.y);
                before = Qt.point(activeTranslation.x, activeTranslation.y);
            }
        }
        PinchHandler {
            property real before: 1

            target: null
            onActiveChanged: before = 1
            onActiveScaleChanged: {
                view.bringNearer(activeScale / before);
                before = activeScale;
            }
        }
        WheelHandler {
            acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
            onWheel: event => view.bringNearer(Math.pow(1.1, event.angleDelta.y / 120))
        }
        HoverHandler { cursorShape: Qt.SizeAllCursor }
    }
    FocusRing {
        anchors.fill: frame
        radius: Theme.radiusS
        control: frame
    }
    AppSlider {
        id: slider

        anchors.bottom: parent.bottom
        anchors.horizontalCenter: parent.horizontalCenter
        width: frame.width
        enabled: photo.status === Image.Ready
        from: 1
        to: 4
        value: view.zoom
        onMoved: view.zoom = value
        Accessible.name: Texts.room_whiteboardZoomIn
    }
}
