import QtQuick
import Palvora.Frames
import Palvora.HomeActions
import Palvora.Pages.PersonalRoom
import Palvora.PersonalRoom
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The own room as it is set up, and the way in.
Item {
    id: tab

    PersonalRoomModel { id: room }
    HomeActions { id: homeActions }

    Loader {
        anchors.fill: parent
        sourceComponent: room.loading ? loading : room.unavailable ? failed : content
    }
    Component {
        id: loading
        LoadingStateView { title: Texts.commonLoading }
    }
    Component {
        id: failed
        ErrorStateView {
            title: Texts.home_personalRoomUnavailable
            actionLabel: Texts.commonRetry
            onAction: room.reload()
        }
    }
    Component {
        id: content
        PageScroll {
            id: view

            contentHeight: column.height + 2 * Theme.spaceXl

            Column {
                id: column
                x: Texts.rightToLeft ? view.width - width : 0
                y: Theme.spaceXl
                width: Math.min(view.width, 760)
                spacing: Theme.spaceXl

                SectionCard {
                    RoomFact {
                        label: Texts.report_colTopic
                        OutsideText {
                            width: parent.width
                            written: room.topic
                            font.weight: Font.Medium
                            wrapMode: Text.Wrap
                        }
                    }
                    RoomFact {
                        label: Texts.room_meetingId
                        Row {
                            anchors.left: parent.left
                            spacing: Theme.spaceXs
                            AppText {
                                anchors.verticalCenter: parent.verticalCenter
                                text: "\u2066" + room.number + "\u2069"
                            }
                            AppIconButton {
                                padding: Theme.spaceXs
                                iconName: "copy"
                                iconSize: 16
                                text: Texts.home_copyId
                                onClicked: homeActions.copyMeetingId()
                            }
                        }
                    }
                    RoomFact {
                        visible: room.dialInNumbers.length > 0
                        label: Texts.meeting_dialIn
                        Repeater {
                            model: room.dialInNumbers
                            AppText {
                                required property string modelData
                                anchors.left: parent.left
                                text: "\u2066" + modelData + "\u2069"
                            }
                        }
                    }
                    RoomFact {
                        visible: room.phonePin !== ""
                        label: Texts.meeting_phonePin
                        SecretText {
                            secret: room.phonePin + "#"
                            AppLink {
                                text: Texts.meeting_newPin
                                onClicked: room.renewPhonePin()
                            }
                        }
                    }
                    RoomFact {
                        visible: room.hasPasscode || room.waitingRoom !== ""
                        label: Texts.settings_tabSecurity
                        SecretText {
                            visible: room.hasPasscode
                            caption: Texts.pmi_passcode
                            secret: room.passcode
                        }
                        AppText {
                            width: parent.width
                            visible: text !== ""
                            text: room.waitingRoom
                        }
                    }
                    RoomFact {
                        label: Texts.meeting_video
                        OnOffLines { lines: room.video }
                    }
                    RoomFact {
                        label: Texts.pmi_permissions
                        OnOffLines { lines: room.permissions }
                    }
                    RoomFact {
                        label: Texts.pmi_screenSharing
                        AppText {
                            width: parent.width
                            text: room.screenSharing
                        }
                    }
                    RoomFact {
                        label: Texts.meeting_maxParticipants
                        AppText {
                            width: parent.width
                            text: room.maxParticipants
                        }
                    }
                }
                Flow {
                    width: parent.width
                    spacing: Theme.spaceM

                    AppButton {
                        compact: true
                        iconName: "video-camera-fill"
                        text: room.occupied ? Texts.commonJoin : Texts.commonStart
                        onClicked: homeActions.startMeeting(room.meetingUuid)
                    }
                    AppButton {
                        compact: true
                        kind: AppButton.Neutral
                        iconName: "copy"
                        text: Texts.home_copyInvitation
                        onClicked: homeActions.copyInvitation()
                    }
                    AppButton {
                        compact: true
                        kind: AppButton.Neutral
                        iconName: "pencil-simple"
                        text: Texts.chat_edit
                        onClicked: room.openSettings()
                    }
                }
            }
        }
    }
}
