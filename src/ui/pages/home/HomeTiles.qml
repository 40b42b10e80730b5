import QtQuick
import Palvora.HomeActions
import Palvora.Pages.Home
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The four things that one does at home.
Row {
    id: tiles

    required property HomeModel home
    required property HomeActions actions

    // All as wide as the widest, as far as there is room.
    readonly property real share: Math.min(Math.max(124, ...[startTile, joinTile, planTile, filmTile].map(tile => tile.implicitWidth)),
                                           (parent.width - 3 * spacing) / 4)

    spacing: Theme.spaceS

    component Tile: HomeTile {
        width: tiles.share
    }

    Tile {
        id: startTile

        // A meeting with a number of its own, instead of the own room.
        property bool instant: false

        iconName: "video-camera-fill"
        tint: Theme.tileBlue
        text: Texts.homeStartMeeting
        onClicked: instant ? tiles.actions.startInstantMeeting() : tiles.actions.startPersonalRoom()

        AnchoredMenuButton {
            padding: Theme.spaceXs
            iconName: "caret-down"
            iconSize: 16
            text: Texts.commonMore
            entries: {
                const room = tiles.home.personalMeetingId;
                const list = [
                    { value: "instant", text: Texts.home_automaticallyGenerated, checked: startTile.instant },
                    { value: "room", text: Texts.home_personalMeetingRoom, checked: !startTile.instant }
                ];
                return room === "" ? list : list.concat([
                    { separator: true },
                    { section: "\u2066" + room + "\u2069" },
                    { value: "copyId", text: Texts.home_copyId, icon: "copy" },
                    { value: "copyInvitation", text: Texts.home_copyInvitation, icon: "clipboard-text" },
                    { value: "settings", text: Texts.home_meetingRoomSettings, icon: "gear-six" }
                ]);
            }
            onSelected: value => {
                switch (value) {
                case "instant":
                case "room":
                    startTile.instant = value === "instant";
                    break;
                case "copyId":
                    tiles.actions.copyMeetingId();
                    break;
                case "copyInvitation":
                    tiles.actions.copyInvitation();
                    break;
                case "settings":
                    tiles.actions.openPersonalRoom();
                }
            }
        }
    }
    Tile {
        id: joinTile
        iconName: "sign-in"
        tint: Theme.tileGreen
        text: Texts.commonJoin
        onClicked: tiles.actions.openJoin()
    }
    Tile {
        id: planTile
        iconName: "calendar-plus"
        tint: Theme.tilePurple
        text: Texts.home_scheduleShort
        onClicked: tiles.actions.scheduleMeeting()
    }
    Tile {
        id: filmTile
        iconName: "record-fill"
        tint: Theme.tileOrange
        text: Texts.home_recording
        onClicked: tiles.actions.openRecordings()
    }
}
