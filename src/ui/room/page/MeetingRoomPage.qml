import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Palvora.Frames
import Palvora.Pages.Room
import Palvora.Pages.RoomMini
import Palvora.RoomKit
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The open meeting: headers, stage and controls in one column, panels beside it or, in a narrow
// window, over it.
PlainPage {
    id: page

    property alias meetingId: meeting.meetingId
    readonly property bool wide: Theme.wide
    readonly property int panelWidth: 360
    // What the controls need beside the panels, and the narrowest wide window leaves beside one.
    readonly property int leastWidth: 540
    // Behind everything; the window paints it.
    readonly property color backdrop: Theme.room

    title: Texts.room_untitledMeeting
    Theme.ofMeeting: true

    onWideChanged: shape()
    // Not wide in its small form either, it may come back so.
    onWidthChanged: shaping.call()
    onHeightChanged: shaping.call()
    Component.onCompleted: shape()
    Keys.onEscapePressed: meeting.back()

    MeetingRoomModel {
        id: meeting
        window: page.Window.window
        onLeaveMenuWanted: {
            leaveMenu.follow();
            leaveMenu.open();
            // Escape and links from outside may have meant something else.
            if (!page.leaveButton()?.wasPressed) {
                Modals.cameUnasked();
                leaveMenu.contentItem.Unasked.begin();
            }
        }
    }
    RoomHeaderModel {
        id: lines
    }
    Later {
        id: shaping
        onDue: page.shape()
    }

    function shape(): void {
        meeting.resized(wide, Math.max(1, Math.floor((width - leastWidth) / panelWidth)));
    }
    function leaveButton(): Item {
        return (meeting.wide ? bar : header).item?.leaveButton ?? null;
    }

    // Knows who had the keyboard while the small window has it.
    FocusScope {
        anchors.fill: parent
        focus: !meeting.mini

        // Not a RowLayout: a layout within another misses items that come back together with a new size.
        Row {
            anchors.fill: parent

            ColumnLayout {
                id: column
                width: parent.width - (meeting.mini ? 0 : panels.count * page.panelWidth)
                height: parent.height
                spacing: 0

                RoomBanner {
                    id: offline
                    Layout.fillWidth: true
                    visible: lines.offline
                    icon: "wifi-slash"
                    text: Texts.room_youAreOffline
                    color: Theme.warning
                    ink: Theme.cautionInk
                }
                Loader {
                    id: header
                    Layout.fillWidth: true
                    visible: !meeting.mini
                    sourceComponent: page.wide ? wideHeader : narrowHeader
                    // The first half of a double click beside a panel closes that: the second one leaves
                    // no meeting.
                    Unasked.matter: sheets.count
                    Unasked.keys: false
                }
                FilmUploadLine {
                    Layout.fillWidth: true
                    Layout.margins: Theme.spaceM
                    Layout.bottomMargin: 0
                    meetingId: page.meetingId
                    visible: text !== "" && !meeting.mini
                }
                Item {
                    id: stage
                    Layout.fillWidth: true
                    Layout.fillHeight: true

                    Item {
                        visible: meeting.messageKind === MeetingRoomModel.None
                        Spoken.news: Texts.room_inTheMeeting
                    }
                    PanelHost {
                        anchors.fill: parent
                        focus: true
                        visible: meeting.messageKind === MeetingRoomModel.None && !meeting.mini
                        source: meeting.part("RoomStage/RoomStage")
                        inputs: ({ meetingId: page.meetingId })
                    }
                    PanelHost {
                        anchors.fill: parent
                        visible: !meeting.mini
                        source: meeting.part("RoomReactions/ReactionsOverlay")
                        inputs: ({ meetingId: page.meetingId })
                    }
                    RoomMessage {
                        id: message
                        anchors.fill: parent
                        room: meeting
                        visible: meeting.messageKind !== MeetingRoomModel.None && !joining.visible
                    }
                    PanelHost {
                        id: joining
                        anchors.fill: parent
                        visible: meeting.messageKind === MeetingRoomModel.Joining
                        source: meeting.part("Joining/JoiningIndicator")
                        inputs: ({ title: meeting.messageTitle, subtitle: meeting.messageText })
                    }
                    PanelHost {
                        anchors.fill: parent
                        anchors.margins: Theme.spaceM
                        visible: !meeting.mini
                        source: meeting.part("Joining/InAppNotificationOverlay")
                        inputs: ({})
                    }
                }
                RoomBanner {
                    Layout.fillWidth: true
                    visible: text !== "" && !meeting.mini
                    icon: "timer"
                    text: meeting.endingText
                    Spoken.counts: true
                    color: Theme.danger
                }
                PanelHost {
                    id: bar
                    Layout.fillWidth: true
                    visible: !meeting.mini
                    source: meeting.part("RoomBar/MeetingControlsBar")
                    inputs: ({ meetingId: page.meetingId, leaveHasMenu: meeting.leaveHasMenu })
                    onLeaveRequested: meeting.leave()
                }
            }
            Repeater {
                id: panels
                model: meeting.panels
                // Whoever has opened it with keys is back where he was in the controls.
                onItemRemoved: (index, item) => {
                    if (item.activeFocus && item.reason === Qt.TabFocusReason)
                        bar.forceActiveFocus(item.reason);
                }
                PanelHost {
                    required property int panel
                    required property int index
                    property int reason
                    width: page.panelWidth
                    height: column.height
                    visible: !meeting.mini
                    onCloseRequested: meeting.closePanel(panel)
                    onInSightChanged: meeting.setInSight(panel, inSight)
                    // Whoever opens the chat writes at once, and goes on when others come back beside it.
                    Component.onCompleted: {
                        meeting.setInSight(panel, inSight);
                        reason = LastInput.focusReason();
                        if (index === panels.count - 1)
                            forceActiveFocus(reason);
                    }
                }
            }
        }
    }
    Instantiator {
        id: sheets
        model: meeting.sheets
        // Whoever still writes in it, or in what it has opened, presses nothing by that, also not the
        // button that has opened it.
        onObjectRemoved: (index, sheet) => {
            if (!sheet.visible || page.wide || meeting.messageKind === MeetingRoomModel.None)
                return;
            Layers.takeAway(sheet);
            message.forceActiveFocus();
        }
        PanelSheet {
            // Sheets are made where no window is known.
            parent: page.T.Overlay.overlay
            away: meeting.mini
            onCloseRequested: meeting.closePanel(panel)
            onInSightChanged: meeting.setInSight(panel, inSight)
            Component.onCompleted: meeting.setInSight(panel, inSight)
        }
    }

    Loader {
        id: small
        anchors.fill: parent
        anchors.topMargin: offline.visible ? offline.height : 0
        active: meeting.mini
        focus: active
        sourceComponent: MiniView {
            focus: true
            leaveHasMenu: meeting.leaveHasMenu
            meetingId: page.meetingId
            endingText: meeting.endingText
            recordingIcon: lines.recordingIcon
            recordingText: lines.recording ? lines.recordingText : ""
            onExitRequested: meeting.exitMini()
            onLeaveRequested: meeting.leave()
            onChatRequested: meeting.openChat()
        }
    }
    RoomActionToast {
        // Over the stage, where it hides neither what the header says nor the way out.
        place: small.item ? Qt.rect(0, small.y + small.item.stageTop, page.width, page.height)
             : sheets.count > 0 ? Qt.rect(0, talking.visible ? talking.height : 0, page.width, page.height)
             : Qt.rect(column.x, column.y + stage.y, column.width, stage.height)
    }
    TalkPill {
        id: talking
        visible: meeting.onAir
    }
    LeaveMenu {
        id: leaveMenu

        function follow() {
            const button = page.leaveButton();
            anchor = button ? button.mapToItem(null, 0, 0, button.width, button.height) : Qt.rect(0, 0, 0, 0);
        }
        onLeaveChosen: meeting.leaveAlone()
        onEndChosen: meeting.endForAll()
        onClosed: meeting.stay()
    }
    // The small window grows back beneath the menu that its leave button has opened.
    Connections {
        target: leaveMenu.visible ? page.Window.window : null
        function onAfterAnimating() {
            leaveMenu.follow();
        }
    }

    Component {
        id: wideHeader
        WideHeader {
            status: lines
            elapsed: meeting.elapsed
        }
    }
    Component {
        id: narrowHeader
        NarrowHeader {
            status: lines
            elapsed: meeting.elapsed
            leaveHasMenu: meeting.leaveHasMenu
            pageIndex: meeting.pageIndex
            pageCount: meeting.messageKind === MeetingRoomModel.None ? meeting.pageCount : 0
            onBackClicked: meeting.back()
            onLeaveClicked: meeting.leave()
        }
    }
}
