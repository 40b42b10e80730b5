import QtQuick
import Palvora.Pages.Meetings
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Narrows the list behind it while one chooses.
AppDialog {
    id: sheet

    required property MeetingsModel meetings

    AppModal {
        title: Texts.meetings_filterTitle
        onFinished: sheet.close()
        actions: [
            AppModalSecondaryButton {
                text: Texts.meetings_resetAll
                onClicked: sheet.meetings.resetFilter()
            },
            AppModalPrimaryButton {
                text: Texts.meetings_applyFilters
                onClicked: sheet.close()
            }
        ]

        Column {
            width: parent.width
            spacing: Theme.spaceL

            DateRangeFilter {
                anchors.left: parent.left
                range: sheet.meetings.range
                onRangeChosen: range => sheet.meetings.setRange(range)
            }
            Column {
                width: parent.width
                spacing: Theme.spaceS

                FieldLabel {
                    width: parent.width
                    text: Texts.meetings_myRole
                }
                AppRadioGroup {
                    width: parent.width
                    name: Texts.meetings_myRole
                    value: sheet.meetings.role
                    options: [
                        { value: MeetingsModel.Any, text: Texts.commonAll },
                        { value: MeetingsModel.Host, text: Texts.report_colHost },
                        { value: MeetingsModel.Participant, text: Texts.room_participant }
                    ]
                    onChosen: value => sheet.meetings.role = value
                }
            }
        }
    }
}
