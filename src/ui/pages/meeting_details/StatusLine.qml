import QtQuick
import Palvora.Pages.MeetingDetails
import Palvora.Theme
import Palvora.Widgets

// Whether the meeting is to come, runs or is over.
Rectangle {
    id: line

    required property MeetingDetailsModel details

    readonly property var grounds: ({ info: Theme.primarySoft, success: Theme.successSoft, danger: Theme.errorSoft })
    readonly property var inks: ({ info: Theme.primary, success: Theme.success, danger: Theme.errorText })
    readonly property color ink: inks[details.statusTone] ?? Theme.textSoft

    implicitHeight: 44
    radius: Theme.radius
    color: grounds[details.statusTone] ?? Theme.field

    Row {
        anchors.centerIn: parent
        spacing: Theme.spaceS

        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: line.details.statusIcon || "clock"
            color: line.ink
        }
        AppText {
            anchors.verticalCenter: parent.verticalCenter
            text: line.details.statusText
            color: line.ink
            font.weight: Font.DemiBold
        }
    }
}
