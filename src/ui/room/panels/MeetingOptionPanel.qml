import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What the host allows in the running meeting.
RoomSidePanel {
    id: panel

    required property string meetingId

    title: options.title
    bodyHeight: scroll.contentHeight

    MeetingOptionModel {
        id: options
        meetingId: panel.meetingId
        onChanged: panel.enter()
    }

    Spinner {
        anchors.horizontalCenter: parent.horizontalCenter
        y: Theme.spaceXl
        visible: !options.loaded && !options.failed
    }
    ErrorStateView {
        anchors.fill: parent
        title: Texts.home_actionFailed
        actionLabel: Texts.commonRetry
        visible: options.failed
        onAction: options.loadAgain()
    }
    PanelScroll {
        id: scroll
        visible: options.loaded

        RoomPanelCard {
            visible: doors.count > 0
            Repeater {
                id: doors
                model: options.doors.rows
                OptionTile { onClicked: options.doors.turn(index, !model.value) }
            }
        }
        RoomPanelSectionLabel {
            text: Texts.room_allowParticipantsTo
        }
        RoomPanelCard {
            Repeater {
                model: options.permissions.rows
                OptionTile { onClicked: options.permissions.turn(index, !model.value) }
            }
        }
    }
}
