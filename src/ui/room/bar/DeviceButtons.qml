import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Texts
import Palvora.Widgets

// Microphone and camera, each with its menu.
Row {
    id: devices

    required property RoomBarModel bar
    // As wide as these are without what is between them.
    readonly property real buttons: microphone.width + camera.width

    spacing: 10

    Row {
        id: microphone
        BarButton {
            picture: devices.bar.microphoneOn ? "mic_on" : "mute"
            text: devices.bar.microphoneOn ? Texts.room_mute : Texts.room_unmute
            rapid: true
            off: !devices.bar.microphoneOn
            Accessible.name: Texts.room_microphone
            Accessible.checkable: true
            Accessible.checked: devices.bar.microphoneOn
            Unasked.matter: devices.bar.microphoneTurnedOff
            Unasked.once: true
            Unasked.stops: devices.bar.microphoneOn
            busy: devices.bar.microphoneBusy
            barred: !devices.bar.microphoneAllowed
            reason: Texts.room_audioDisabledByHost
            enabled: devices.bar.inMeeting
            onClicked: devices.bar.pressMicrophone()
        }
        BarChevron {
            text: Texts.room_audioSettings
            menu: MicrophoneMenu {}
        }
    }
    Row {
        id: camera
        BarButton {
            picture: devices.bar.cameraOn ? "video_on" : "video_off"
            text: devices.bar.cameraOn ? Texts.room_tileStopVideo : Texts.room_tileStartVideo
            rapid: true
            off: !devices.bar.cameraOn
            Accessible.name: Texts.room_camera
            Accessible.checkable: true
            Accessible.checked: devices.bar.cameraOn
            Unasked.matter: devices.bar.cameraTurnedOff
            Unasked.once: true
            Unasked.stops: devices.bar.cameraOn
            busy: devices.bar.cameraBusy
            barred: !devices.bar.cameraAllowed
            reason: Texts.room_videoDisabledByHost
            enabled: devices.bar.inMeeting
            onClicked: devices.bar.pressCamera()
        }
        BarChevron {
            text: Texts.room_videoSettings
            menu: CameraMenu {}
        }
    }
}
