import QtQuick
import Palvora.Pages.Room
import Palvora.Pages.RoomStage
import Palvora.Theme
import Palvora.Widgets

Window {
    property string meetingId

    visible: true
    color: Theme.room

    Item {
        id: content
        anchors.fill: parent

        Loader {
            anchors.fill: parent
            active: meetingId !== ""
            sourceComponent: RoomStage {
                meetingId: content.Window.window.meetingId
            }
        }
        Loader {
            anchors.bottom: parent.bottom
            width: parent.width
            active: meetingId !== ""
            sourceComponent: FilmUploadLine {
                meetingId: content.Window.window.meetingId
                visible: text !== ""
            }
        }
    }
    AppOverlay {}
}
