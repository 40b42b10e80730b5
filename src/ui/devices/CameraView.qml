import QtQuick
import Palvora.Devices
import Palvora.Media
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The user's own camera, as others see him but mirrored. The camera is open while such a view is
// `on`; several views share it.
Item {
    id: view

    property alias on: model.on
    readonly property alias opening: model.opening
    readonly property alias failed: model.failed
    readonly property alias source: model.source
    readonly property alias hasPicture: picture.hasPicture
    property string offText: Texts.room_cameraOff
    property real radius: Theme.radiusCard
    property color color: Theme.field

    implicitWidth: 320
    implicitHeight: 200
    Accessible.role: Accessible.Graphic
    Accessible.name: picture.hasPicture ? Texts.room_camera : note.text

    CameraViewModel { id: model }

    Rectangle {
        anchors.fill: parent
        radius: view.radius
        color: view.color
    }
    VideoView {
        id: picture
        anchors.fill: parent
        source: model.source
        mirrored: model.mirrored
        radius: view.radius
    }
    Column {
        anchors.centerIn: parent
        width: parent.width - 2 * Theme.spaceL
        spacing: Theme.spaceS
        visible: !picture.hasPicture && !waiting.visible

        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "video-camera-slash"
            size: 32
            color: Theme.textSoft
        }
        AppText {
            id: note
            width: parent.width
            text: model.hidden ? Texts.settings_cameraPreviewHidden : model.failed ? Texts.settings_cameraPreviewUnavailable : view.offText
            soft: true
            horizontalAlignment: Text.AlignHCenter
        }
    }
    Spinner {
        id: waiting
        anchors.centerIn: parent
        size: 24
        color: Theme.textSoft
        visible: !picture.hasPicture && view.on && !model.failed && !model.hidden
    }
}
