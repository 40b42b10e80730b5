import QtQuick
import Palvora.Choices
import Palvora.Devices
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The inside of the dialog of showDeviceSettings(). In a wide window video and audio stand side by
// side, as long as there are backgrounds to fill the space.
Column {
    id: settings

    // Turn camera and microphone on and off.
    required property var switches
    // Where it begins: whoever wants a background finds them below all the rest.
    property bool atBackgrounds: false
    readonly property bool wide: Theme.wide
    readonly property bool hasBackgrounds: backgrounds.offered
    readonly property bool twoColumns: wide && hasBackgrounds
    readonly property real maximumWidth: hasBackgrounds ? 820 : 460

    signal finished(var answer)

    width: parent ? parent.width : implicitWidth
    spacing: Theme.spaceLl
    Accessible.role: Accessible.Dialog
    Accessible.name: Texts.room_deviceSettings

    BackgroundMenu { id: backgrounds }

    Item {
        width: parent.width
        height: cross.height

        AppText {
            anchors.left: parent.left
            anchors.right: cross.left
            anchors.verticalCenter: parent.verticalCenter
            text: Texts.room_deviceSettings
            font.pixelSize: Theme.titleSize
            font.weight: Font.DemiBold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AppIconButton {
            id: cross
            anchors.right: parent.right
            iconName: "x"
            text: Texts.commonClose
            onClicked: settings.finished(undefined)
        }
    }

    Item {
        width: parent.width
        height: childrenRect.height

        Column {
            id: video
            anchors.left: parent.left
            // Below the audio settings in a narrow window.
            y: settings.twoColumns ? 0 : audio.height + Theme.spaceXl
            width: settings.twoColumns ? parent.width - audio.width - 48 : parent.width
            spacing: Theme.spaceL

            SectionTitle { text: Texts.room_videoSettings }
            CameraView {
                width: parent.width
                height: width / 1.6
            }
            DeviceSelect {
                width: parent.width
                kind: DeviceMenu.Camera
            }
            MediaSwitchRow {
                text: Texts.room_camera
                iconName: value ? "video-camera" : "video-camera-slash"
                value: settings.switches?.cameraOn ?? false
                enabled: settings.switches?.cameraAllowed ?? false
                onToggleRequested: settings.switches.toggleCamera()
            }
            GalleryPageSizeSelect {
                width: parent.width
                visible: settings.hasBackgrounds || !settings.wide
            }
            SectionTitle {
                text: Texts.room_background
                visible: settings.hasBackgrounds
            }
            BackgroundGrid {
                width: parent.width
                focus: settings.atBackgrounds
                visible: settings.hasBackgrounds
            }
        }
        Rectangle {
            anchors.right: audio.left
            anchors.rightMargin: Theme.spaceXl
            width: 1
            height: video.height
            color: Theme.border
            visible: settings.twoColumns
        }
        Column {
            id: audio
            anchors.right: parent.right
            width: settings.twoColumns ? 300 : parent.width
            spacing: Theme.spaceL

            SectionTitle { text: Texts.room_audioSettings }
            DeviceSelect {
                width: parent.width
                kind: DeviceMenu.Speaker
            }
            DeviceSelect {
                width: parent.width
                kind: DeviceMenu.Microphone
            }
            MediaSwitchRow {
                text: Texts.room_microphone
                iconName: value ? "microphone" : "microphone-slash"
                value: settings.switches?.microphoneOn ?? false
                enabled: settings.switches?.microphoneAllowed ?? false
                onToggleRequested: settings.switches.toggleMicrophone()
            }
        }
    }

    component SectionTitle: AppText {
        width: parent.width
        font.pixelSize: Theme.labelSize
        font.weight: Font.DemiBold
        Accessible.role: Accessible.Heading
        Accessible.name: text
    }
    component MediaSwitchRow: AppSwitchListTile {
        width: parent.width
        Unasked.matter: value
        // Whoever has muted himself with the mouse is not heard after the next Enter.
        focusPolicy: Qt.TabFocus
        horizontalPadding: 0
    }
}
