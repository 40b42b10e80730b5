import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The settings of the running meeting: a menu, and its sections in the same place.
RoomSidePanel {
    id: panel

    required property string meetingId
    // Where to go, each time it is asked: to "video", "audio" or "screenShare".
    property var wish: ({ what: "" })

    property string place: wish.what
    property int displayTab: 0
    // A recording that is no longer offered has no place either.
    readonly property string shown: place === "recording" && !recording.offered ? "" : place
    readonly property var sections: ({
        video: { title: Texts.room_videoAndEffects, icon: "video-camera", body: video },
        audio: { title: Texts.room_settingsAudio, icon: "speaker-high", body: audio },
        display: { title: Texts.room_displayAndControls, icon: "layout", body: display },
        recording: { title: Texts.home_recording, icon: "record", body: recordings },
        screenShare: { title: Texts.pmi_screenSharing, icon: "screencast", body: screenShare }
    })

    title: shown === "" ? Texts.settingsTitle : sections[shown].title
    hasBack: shown !== ""
    onWishChanged: if (wish.what !== "") place = wish.what
    onBackRequested: {
        const left = place;
        place = "";
        body.item.focusRow(left);
    }

    RecordingPanelModel {
        id: recording
        meetingId: panel.meetingId
    }
    Loader {
        id: body
        anchors.fill: parent
        focus: true
        onLoaded: panel.enter()
        sourceComponent: panel.shown === "" ? menu : panel.sections[panel.shown].body
    }

    Component {
        id: menu
        PanelScroll {
            spacing: Theme.spaceXs

            function focusRow(name: string) {
                for (let i = 0; i < rows.count; ++i)
                    if (rows.itemAt(i).modelData === name)
                        rows.itemAt(i).forceActiveFocus(LastInput.focusReason());
            }

            Repeater {
                id: rows
                model: Object.keys(panel.sections).filter(name => name !== "recording" || recording.offered)

                AppListRow {
                    required property string modelData

                    // The pictures stand below the title, the ground goes beyond them.
                    x: -horizontalPadding
                    width: parent.width + 2 * horizontalPadding
                    horizontalPadding: Theme.spaceS
                    text: panel.sections[modelData].title
                    iconName: panel.sections[modelData].icon
                    trailing: Icon {
                        name: "caret-right"
                        size: 16
                        color: Theme.textSoft
                    }
                    onClicked: panel.place = modelData
                }
            }
        }
    }
    Component {
        id: video
        VideoSection {}
    }
    Component {
        id: audio
        AudioSection {}
    }
    Component {
        id: display
        DisplaySection {
            tab: panel.displayTab
            onTabChanged: panel.displayTab = tab
        }
    }
    Component {
        id: recordings
        RecordingSection { model: recording }
    }
    Component {
        id: screenShare
        ScreenShareSection {}
    }
}
