import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Whether the meeting is recorded, where to, and the buttons for it.
PanelScroll {
    id: section

    required property RecordingPanelModel model

    RoomPanelCard {
        padding: Theme.spaceM

        Item {
            width: parent.width
            height: Math.max(24, texts.height)

            Icon {
                id: sign
                anchors.left: parent.left
                anchors.leftMargin: Theme.spaceM
                anchors.verticalCenter: parent.verticalCenter
                name: section.model.paused ? "pause-fill" : "record-fill"
                color: section.model.active ? Theme.error : Theme.textHint
            }
            Column {
                id: texts
                anchors.left: sign.right
                anchors.leftMargin: Theme.spaceM
                anchors.right: parent.right
                anchors.rightMargin: Theme.spaceM
                anchors.verticalCenter: parent.verticalCenter

                AppText {
                    width: parent.width
                    text: section.model.status
                    font.weight: Font.Medium
                    Accessible.role: Accessible.StaticText
                    Accessible.name: text
                }
                AppText {
                    width: parent.width
                    text: section.model.place
                    visible: text !== section.model.status
                    soft: true
                    font.pixelSize: Theme.captionSize
                }
            }
        }
    }
    AppButton {
        width: parent.width
        compact: true
        kind: section.model.active ? AppButton.Danger : AppButton.Primary
        iconName: section.model.active ? "stop-fill" : section.model.local ? "floppy-disk" : "record-fill"
        text: section.model.action
        Unasked.matter: section.model.active
        Unasked.once: true
        enabled: section.model.enabled
        onClicked: section.model.record(!section.model.active)
    }
    AppButton {
        width: parent.width
        compact: true
        kind: AppButton.Neutral
        iconName: section.model.paused ? "play-fill" : "pause-fill"
        text: section.model.paused ? Texts.room_resumeRecording : Texts.room_pauseRecording
        visible: section.model.canPause
        Unasked.matter: section.model.paused
        Unasked.once: true
        onClicked: section.model.pause(!section.model.paused)
    }
    AppText {
        width: parent.width
        text: Texts.room_recordingConsent
        visible: section.model.active && !section.model.busy && !section.model.paused
        soft: true
        font.pixelSize: Theme.captionSize
    }
}
