import QtQuick
import Palvora.Pages.Joining
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Microphone, with its level, and camera; on a dark ground.
Row {
    id: switches

    required property PreMeetingModel model

    spacing: Theme.spaceS
    Theme.ofMeeting: true

    PreviewSwitch {
        glyph: switches.model.microphoneOn ? "room/mic_on" : "room/mute"
        text: Texts.room_microphone
        checked: switches.model.microphoneOn
        enabled: switches.model.microphoneAvailable
        onClicked: switches.model.toggleMicrophone()
    }
    AudioLevelMeter {
        anchors.verticalCenter: parent.verticalCenter
        width: 33
        barHeight: 18
        spacing: Theme.spaceXxs
        color: Theme.success
        levels: switches.model.microphoneOn ? switches.model.levels : []
        // Keeps its place, and with it that of the camera.
        opacity: switches.model.microphoneOn ? 1 : 0.4
    }
    PreviewSwitch {
        glyph: switches.model.cameraOn ? "room/video_on" : "room/video_off"
        text: busy ? Texts.room_deviceSwitching : Texts.room_camera
        checked: switches.model.cameraOn
        busy: switches.model.switchingCamera
        onClicked: switches.model.toggleCamera()
    }
}
