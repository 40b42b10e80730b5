import QtQuick
import Palvora.Forms
import Palvora.Pages.Schedule
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Who gets in and how, what is recorded, and what participants may do.
Column {
    id: fields

    required property CreateMeetingModel form
    property bool brief: false

    readonly property var options: form.options

    spacing: Theme.spaceXl

    component Option: FormSwitch {
        width: parent ? parent.width : 0
        horizontalPadding: Theme.spaceL
    }

    SectionCard {
        Option {
            visible: fields.brief || fields.form.planHasWaitingRoom
            text: Texts.meeting_waitingRoom
            value: fields.options.waitingRoom
            onChosen: on => fields.form.options.waitingRoom = on
        }
        Option {
            visible: fields.form.offersDialIn
            text: Texts.room_allowDialIn
            value: fields.options.dialIn
            onChosen: on => fields.form.options.dialIn = on
        }
        Option {
            visible: fields.form.canRecord
            text: Texts.settings_autoRecord
            value: fields.options.autoRecord
            onChosen: on => fields.form.options.autoRecord = on
        }
        FormRadios {
            width: parent.width
            horizontalPadding: Theme.spaceL
            visible: fields.form.choosesRecordingPlace
            text: Texts.settings_recordingLocation
            value: fields.options.recordingLocation
            options: [
                { value: "CLOUD", text: Texts.settings_recordingCloud },
                { value: "LOCAL", text: Texts.settings_recordingLocal }
            ]
            onChosen: place => fields.form.options.recordingLocation = place
        }
        Option {
            text: Texts.ringMeetingRingAtStart
            value: fields.options.ringAtStart
            onChosen: on => fields.form.options.ringAtStart = on
        }
        Option {
            visible: fields.form.hasSecretPasscode
            text: Texts.meeting_passwordProtection
            value: fields.options.secretPasscode
            onChosen: on => fields.form.options.secretPasscode = on
        }
        FormRow {
            width: parent.width
            horizontalPadding: Theme.spaceL
            text: Texts.authPassword
            named: true
            optional: true

            FormTextField {
                width: 168
                field: fields.form.passcode
                fill: Theme.field
                radius: Theme.radius
                fieldHeight: Theme.controlHeight
                placeholderText: fields.options.secretPasscode ? "•••••••" : "123456"
                name: Texts.authPassword
                onSubmitted: fields.form.save()
            }
        }
    }
    SectionCard {
        title: Texts.pmi_permissions

        Option {
            text: Texts.meeting_participantAudio
            value: fields.options.participantAudio
            onChosen: on => fields.form.options.participantAudio = on
        }
        Option {
            text: Texts.meeting_videoHost
            value: fields.options.hostVideo
            onChosen: on => fields.form.options.hostVideo = on
        }
        Option {
            text: Texts.meeting_participantScreenShare
            value: fields.options.participantScreenShare
            onChosen: on => fields.form.options.participantScreenShare = on
        }
        Option {
            visible: !fields.brief
            text: Texts.pmi_participantChat
            value: fields.options.participantChat
            onChosen: on => fields.form.options.participantChat = on
        }
    }
}
