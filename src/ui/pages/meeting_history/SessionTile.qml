import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A session in a narrow place.
AppListRow {
    id: tile

    required property var held
    required property bool opened

    readonly property string people: held.attendees > 0 ? Texts.meetings_participantsCount(held.attendees).replace(/ /g, "\u00a0") : ""

    text: held.title
    subtitle: [held.state, held.duration, people].filter(part => part && part !== "—").join(" • ")

    leading: Icon {
        name: tile.held.live ? "record-fill" : "calendar-blank"
        color: tile.held.live ? Theme.error : Theme.textSoft
    }
    trailing: Row {
        spacing: Theme.spaceM

        component Count: Row {
            property alias iconName: sign.name
            property int count

            anchors.verticalCenter: parent.verticalCenter
            spacing: Theme.spaceXs
            visible: count > 0

            Icon {
                id: sign
                anchors.verticalCenter: parent.verticalCenter
                size: 16
                color: Theme.textSoft
            }
            AppText {
                text: parent.count
                soft: true
                font.pixelSize: Theme.smallSize
            }
        }
        Count { iconName: "video-camera"; count: tile.held.recordings.length }
        Count { iconName: "chat-circle-dots"; count: tile.held.messages }
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: tile.opened ? "caret-up" : "caret-down"
            size: 16
            color: Theme.textSoft
        }
    }
}
