import QtQuick
import Palvora.Forms
import Palvora.PersonalRoom
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

FormFrame {
    id: page

    title: Texts.pmi_settingsTitle
    home: "/home"
    maximumWidth: 558
    model: form
    loading: !form.ready && !form.unavailable
    failure: form.unavailable ? Texts.home_personalRoomUnavailable : ""
    onRetried: form.reload()
    onAccepted: form.save()

    PersonalRoomSettingsModel {
        id: form
        onFinished: page.leave(savedNumber())
    }

    component Yes: FormSwitch {
        width: parent ? parent.width : 0
        horizontalPadding: Theme.spaceL
    }

    Column {
        width: parent.width
        spacing: Theme.spaceXl

        Column {
            width: parent.width
            spacing: Theme.spaceL

            AppTextField {
                width: parent.width
                label: Texts.report_colTopic
                text: form.topic
                enabled: false
            }
            FormTextField {
                width: parent.width
                field: form.number
                fill: Theme.field
                radius: Theme.radius
                fieldHeight: Theme.controlHeight
                label: Texts.room_meetingId
                helpText: Texts.pmi_meetingIdHint + "\n" + Texts.pmi_meetingIdWarning
                input.inputMethodHints: Qt.ImhDigitsOnly
                onSubmitted: form.save()
            }
        }
        SectionCard {
            title: Texts.settings_tabSecurity

            Yes {
                text: Texts.pmi_passcode
                field: form.usesPasscode
            }
            Item {
                width: parent.width
                height: passcode.height + 2 * Theme.spaceL
                visible: form.usesPasscode.value

                FormTextField {
                    id: passcode
                    x: Theme.spaceL
                    y: Theme.spaceL
                    width: parent.width - 2 * x
                    field: form.passcode
                    fill: Theme.field
                    radius: Theme.radius
                    fieldHeight: Theme.controlHeight
                    placeholderText: form.hasSecretPasscode ? "•••••••" : Texts.pmi_passcode
                    onSubmitted: form.save()
                }
            }
            Yes {
                visible: form.offersWaitingRoom
                text: Texts.meeting_waitingRoom
                field: form.waitingRoom
            }
            Yes {
                visible: form.offersDialIn
                text: Texts.room_allowDialIn
                field: form.dialIn
            }
        }
        SectionCard {
            title: Texts.pmi_permissions

            Yes {
                text: Texts.pmi_joinBeforeHost
                field: form.joinBeforeHost
            }
            Yes {
                text: Texts.pmi_muteOnEntry
                field: form.muteOnEntry
            }
            Yes {
                text: Texts.meeting_video + " · " + Texts.pmi_host
                field: form.hostVideo
            }
            Yes {
                text: Texts.meeting_video + " · " + Texts.pmi_participant
                field: form.participantVideo
            }
            Yes {
                text: Texts.pmi_allowRename
                field: form.allowRename
            }
            Yes {
                text: Texts.pmi_participantChat
                field: form.participantChat
            }
            FormRadios {
                width: parent.width
                horizontalPadding: Theme.spaceL
                text: Texts.pmi_screenSharing
                field: form.participantShare
                options: [
                    { value: false, text: Texts.pmi_shareHostOnly },
                    { value: true, text: Texts.pmi_shareEveryone }
                ]
            }
        }
        SectionCard {
            title: Texts.home_recording

            Yes {
                text: Texts.pmi_autoRecord
                field: form.autoRecord
            }
            FormRadios {
                width: parent.width
                horizontalPadding: Theme.spaceL
                visible: form.offersRecordingLocation
                text: Texts.settings_recordingLocation
                field: form.recordingLocation
                options: [
                    { value: "CLOUD", text: Texts.settings_recordingCloud },
                    { value: "LOCAL", text: Texts.settings_recordingLocal }
                ]
            }
        }
    }
}
