import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Palvora.Devices
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Who is in the meeting; for hosts also who waits, who is missing, and what they can do for all.
RoomSidePanel {
    id: panel

    required property string meetingId

    // Of each list above. Those who are here keep most of a low panel, but not what they have no use for.
    readonly property real unused: height - 260 - (list.currentItem?.height ?? 48) * list.count
    readonly property real share: Math.min(240, Math.max(72, (height - 300) / 3, unused / (waiting.visible && absent.visible ? 2 : 1)))

    title: Texts.meeting_participantsSection

    ParticipantsModel {
        id: model
        meetingId: panel.meetingId
    }

    headerAction: AnchoredMenuButton {
        iconName: "dots-three-bold"
        tint: Theme.text
        entries: () => model.menu()
        onSelected: entry => model.choose(entry)
    }

    Column {
        id: above
        width: parent.width
        topPadding: Theme.spaceM

        WaitingPeople {
            id: waiting
            width: parent.width
            Unasked.matter: [y, gone].join()
            Unasked.once: true
            visible: any
            tallest: panel.share
        }
        Loader {
            id: absent
            width: parent.width
            Unasked.matter: y
            active: model.actsAsHost
            visible: item?.any ?? false
            sourceComponent: AbsentPeople {
                tallest: panel.share
                meetingId: panel.meetingId
            }
        }
        PanelHeading {
            text: Texts.room_inTheMeeting
            count: model.people.count
        }
    }
    ListView {
        id: list
        anchors.top: above.bottom
        anchors.bottom: parent.bottom
        width: parent.width
        clip: true
        focus: true
        model: panel.people
        Unasked.matter: y
        Unasked.rows: panel.people
        bottomMargin: Theme.spaceXs
        boundsBehavior: Flickable.StopAtBounds
        reuseItems: true
        T.ScrollBar.vertical: AppScrollBar {}

        delegate: ParticipantRow {
            width: list.width
            meetingId: panel.meetingId
            onMicrophonePressed: model.pressMicrophone(identity)
            onCameraPressed: model.pressCamera(identity)
        }
    }
    readonly property var people: model.people

    footer: Item {
        implicitHeight: 56
        // "Mute All" and the own microphone take each other's place.
        Unasked.matter: [model.actsAsHost, media.microphoneAllowed].join()
        Unasked.once: true

        RoomMediaSwitches {
            id: media
        }

        // In a sheet "Invite" lies where "Participants" was pressed: whoever presses there once more is
        // not heard, and mutes nobody.
        RowLayout {
            x: Theme.spaceL
            y: Theme.spaceS
            width: parent.width - 2 * x
            spacing: Theme.spaceM

            PanelButton {
                iconName: "user-plus"
                text: Texts.room_invite
                // Where there is little room its picture says enough.
                horizontalPadding: Theme.spaceS
                Layout.minimumWidth: 0
                onClicked: model.invite()
            }
            PanelButton {
                text: Texts.room_muteAll
                visible: model.actsAsHost
                grave: true
                onClicked: model.muteAll()
            }
            // It stays: whoever has said his word presses there again to be muted.
            PanelButton {
                text: media.microphoneOn ? Texts.room_tileMuteMyAudio : Texts.room_unmuteMe
                visible: !model.actsAsHost && media.microphoneAllowed
                grave: true
                Unasked.matter: media.microphoneTurnedOff
                Unasked.once: true
                Unasked.stops: media.microphoneOn
                onClicked: media.toggleMicrophone()
            }
        }
    }

    component PanelButton: AppButton {
        kind: AppButton.Neutral
        compact: true
        horizontalPadding: Theme.spaceM
        Layout.fillWidth: true
        Layout.minimumWidth: implicitWidth
        Layout.preferredWidth: (parent.width - parent.spacing) / 2
        Layout.preferredHeight: 36
        radius: 18
        font.pixelSize: Theme.smallSize
    }
}
