import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What the host allows in the running meeting.
RoomSidePanel {
    id: panel

    required property string meetingId

    title: model.title

    MeetingOptionModel {
        id: model
        meetingId: panel.meetingId
    }

    Spinner {
        anchors.horizontalCenter: parent.horizontalCenter
        y: Theme.spaceXl
        visible: !model.loaded && !model.failed
    }
    ErrorStateView {
        anchors.fill: parent
        title: Texts.home_actionFailed
        actionLabel: Texts.commonRetry
        visible: model.failed
        onAction: model.loadAgain()
    }
    PanelScroll {
        visible: model.loaded

        RoomPanelCard {
            visible: model.doors.length > 0
            Repeater {
                model: model.doors
                OptionRow {}
            }
        }
        RoomPanelSectionLabel {
            text: Texts.room_allowParticipantsTo
        }
        RoomPanelCard {
            Repeater {
                model: model.permissions
                OptionRow {}
            }
        }
    }

    component OptionRow: OptionTile {
        onClicked: model.toggle(modelData.option)
    }
}
