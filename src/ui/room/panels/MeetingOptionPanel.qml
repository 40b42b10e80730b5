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
        visible: options.loaded

        RoomPanelCard {
            visible: options.doors.length > 0
            Repeater {
                // By number, so that a row keeps the keyboard when the meeting is told anew.
                model: options.doors.length
                OptionRow { option: options.doors[index] }
            }
        }
        RoomPanelSectionLabel {
            text: Texts.room_allowParticipantsTo
        }
        RoomPanelCard {
            Repeater {
                model: options.permissions.length
                OptionRow { option: options.permissions[index] }
            }
        }
    }

    component OptionRow: OptionTile {
        required property int index
        onClicked: options.toggle(option.option)
    }
}
