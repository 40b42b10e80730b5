import QtQuick
import Palvora.Devices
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

    RoomMediaSwitches {
        id: media
    }
    Row {
        id: microphone
        BarButton {
            picture: media.microphoneOn ? "mic_on" : "mute"
            text: media.microphoneBusy ? Texts.room_deviceSwitching : media.microphoneOn ? Texts.room_mute : Texts.room_unmute
            rapid: true
            off: !media.microphoneOn
            Accessible.name: Texts.room_microphone
            Accessible.checkable: true
            Accessible.checked: media.microphoneOn
            Unasked.matter: media.microphoneTurnedOff
            Unasked.once: true
            Unasked.stops: media.microphoneOn
            busy: media.microphoneBusy
            barred: !media.microphoneAllowed
            reason: Texts.room_audioDisabledByHost
            enabled: devices.bar.inMeeting
            onClicked: media.toggleMicrophone()
        }
        BarChevron {
            text: Texts.room_audioSettings
            menu: MicrophoneMenu {}
        }
    }
    Row {
        id: camera
        BarButton {
            picture: media.cameraOn ? "video_on" : "video_off"
            text: media.cameraBusy ? Texts.room_deviceSwitching : media.cameraOn ? Texts.room_tileStopVideo : Texts.room_tileStartVideo
            rapid: true
            off: !media.cameraOn
            Accessible.name: Texts.room_camera
            Accessible.checkable: true
            Accessible.checked: media.cameraOn
            Unasked.matter: media.cameraTurnedOff
            Unasked.once: true
            Unasked.stops: media.cameraOn
            busy: media.cameraBusy
            barred: !media.cameraAllowed
            reason: Texts.room_videoDisabledByHost
            enabled: devices.bar.inMeeting
            onClicked: media.toggleCamera()
        }
        BarChevron {
            text: Texts.room_videoSettings
            menu: CameraMenu {}
        }
    }
}
