import QtQuick
import Palvora.Devices
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Camera, background, loudspeaker and microphone, to choose and to try out.
Column {
    id: tab

    readonly property real inner: width - 2 * Theme.spaceL

    width: parent ? parent.width : 0
    spacing: Theme.spaceXl

    component Padded: Item {
        default property alias content: holder.data
        width: tab.width
        height: holder.height + 2 * Theme.spaceL

        Column {
            id: holder
            x: Theme.spaceL
            y: Theme.spaceL
            width: tab.inner
            spacing: Theme.spaceL
        }
    }

    SectionCard {
        title: Texts.meeting_video
        Padded {
            CameraView {
                anchors.left: parent.left
                width: Math.min(parent.width, 480)
                height: width / 16 * 9
                on: preview.value
            }
            AppSwitchListTile {
                id: preview
                width: parent.width
                horizontalPadding: 0
                text: Texts.room_camera
                onToggleRequested: wanted => value = wanted
            }
            DeviceSelect {
                width: parent.width
                kind: DeviceMenu.Camera
            }
        }
    }
    SectionCard {
        title: Texts.settings_backgrounds
        visible: backgrounds.offered
        Padded {
            BackgroundGrid {
                id: backgrounds
                width: parent.width
                columns: tab.width > 560 ? 5 : 3
            }
        }
    }
    SoundTestModel { id: sound }
    SectionCard {
        title: Texts.room_audioSpeaker
        Padded {
            DeviceSelect {
                width: parent.width
                kind: DeviceMenu.Speaker
            }
            AppButton {
                anchors.left: parent.left
                compact: true
                kind: AppButton.Neutral
                iconName: "speaker-high"
                text: Texts.settings_testSpeaker
                busy: sound.playing
                onClicked: sound.playSound()
            }
        }
    }
    SectionCard {
        title: Texts.room_microphone
        Padded {
            DeviceSelect {
                width: parent.width
                kind: DeviceMenu.Microphone
            }
            Row {
                anchors.left: parent.left
                spacing: Theme.spaceL

                AppButton {
                    compact: true
                    kind: AppButton.Neutral
                    iconName: "microphone"
                    text: sound.listening ? Texts.settings_stopTest : Texts.settings_testMicrophone
                    onClicked: sound.toggleMicrophone()
                }
                AudioLevelMeter {
                    anchors.verticalCenter: parent.verticalCenter
                    visible: sound.listening
                    levels: sound.levels
                }
            }
            AppText {
                width: parent.width
                visible: sound.silent
                text: Texts.settings_micTestUnavailable
                color: Theme.errorText
                font.pixelSize: Theme.smallSize
            }
        }
    }
}
