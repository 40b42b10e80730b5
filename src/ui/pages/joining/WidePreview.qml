import QtQuick
import Palvora.Devices
import Palvora.Forms
import Palvora.Pages.Joining
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The camera beside the devices.
FormPage {
    id: page

    required property PreMeetingModel model

    title: Texts.room_audioVideoSettings
    titled: false
    framed: false
    maximumWidth: 1106
    logoGap: low ? 24 : 40
    onSubmitted: model.join()

    BackgroundMenu { id: backgrounds }

    Item {
        id: row

        readonly property real gap: page.low ? 24 : 38

        width: parent.width
        height: Math.max(column.height + 48, view.width / 1.35)

        CameraView {
            id: view
            anchors.left: parent.left
            width: Math.round((parent.width - row.gap) * 584 / 1068)
            height: parent.height
            on: page.model.cameraOn
            offText: Texts.room_cameraTurnedOff

            OwnName { name: page.model.ownName }
            JoinNotice {
                anchors.left: bar.left
                anchors.right: bar.right
                anchors.bottom: bar.top
                anchors.bottomMargin: Theme.spaceS
                text: page.model.notice
            }
            Rectangle {
                id: bar
                anchors.left: parent.left
                anchors.right: parent.right
                anchors.bottom: parent.bottom
                anchors.margins: 10
                height: 48
                radius: Theme.radiusCard
                color: Qt.alpha(Theme.roomTile, 0.9)
                Theme.ofMeeting: true

                MediaSwitches {
                    anchors.left: parent.left
                    anchors.leftMargin: Theme.spaceS
                    anchors.verticalCenter: parent.verticalCenter
                    model: page.model
                }
                AppButton {
                    anchors.right: parent.right
                    anchors.rightMargin: Theme.spaceXs
                    anchors.verticalCenter: parent.verticalCenter
                    kind: AppButton.Text
                    fill: "transparent"
                    visible: backgrounds.offered
                    iconName: "room/background_effect"
                    text: Texts.room_background
                    onClicked: page.model.openDeviceSettings(true)
                }
            }
        }
        Rectangle {
            id: card
            anchors.right: parent.right
            width: parent.width - view.width - row.gap
            height: parent.height
            radius: Theme.radiusDialog
            color: Theme.surface
            border.width: 1
            border.color: Theme.border

            Column {
                id: column
                x: 24
                anchors.verticalCenter: parent.verticalCenter
                width: parent.width - 48
                spacing: page.low ? 16 : 24

                AppText {
                    width: parent.width
                    text: Texts.room_audioVideoSettings
                    font.pixelSize: Theme.titleSize
                    font.weight: Font.DemiBold
                    Accessible.role: Accessible.Heading
                    Accessible.name: text
                }
                Repeater {
                    model: [DeviceMenu.Camera, DeviceMenu.Microphone, DeviceMenu.Speaker]
                    DeviceSelect {
                        required property int modelData

                        width: column.width
                        kind: modelData
                        systemCamera: true
                        helpText: ""
                    }
                }
                JoinNotice {
                    width: parent.width
                    text: page.model.advice.betterPair !== "" ? Texts.room_audioSplitWarning : ""

                    AppLink {
                        width: parent.width
                        text: page.model.advice.betterPair
                        onClicked: page.model.advice.useBetterPair()
                    }
                }
                FormActions {
                    width: parent.width
                    flat: true
                    text: page.model.startsMeeting ? Texts.meeting_startMeeting : Texts.room_join
                    busy: page.model.joining
                    onAccepted: page.model.join()
                    onCancelled: page.model.leave()
                }
            }
        }
    }
}
