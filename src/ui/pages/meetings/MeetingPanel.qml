import QtQuick
import Palvora.Frames
import Palvora.HomeActions
import Palvora.Pages.Meetings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// All about the chosen meeting, or the first of the list.
Rectangle {
    id: panel

    required property MeetingsModel meetings
    required property HomeActions actions
    readonly property var meeting: meetings.shown

    color: Theme.surface

    Rectangle {
        anchors.left: parent.left
        width: 1
        height: parent.height
        color: Theme.border
    }
    AppText {
        id: title
        x: Theme.spaceLl
        y: Theme.spaceXl
        width: parent.width - 2 * x
        text: Texts.meeting_detailsTitle
        font.pixelSize: Theme.titleSize
        font.weight: Font.DemiBold
        Accessible.role: Accessible.Heading
        Accessible.name: text
    }
    AppIconButton {
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceM
        anchors.verticalCenter: title.verticalCenter
        visible: panel.meetings.selected
        iconName: "x"
        iconSize: 16
        text: Texts.commonClose
        onClicked: panel.meetings.select("")
    }
    AppText {
        anchors.centerIn: parent
        visible: panel.meeting.rowKey === undefined
        text: Texts.meetings_noneSelected
        soft: true
    }
    PageScroll {
        anchors.top: title.bottom
        anchors.topMargin: Theme.spaceL
        anchors.bottom: parent.bottom
        width: parent.width
        visible: panel.meeting.rowKey !== undefined
        contentHeight: facts.height + Theme.spaceXl

        Column {
            id: facts
            x: Theme.spaceLl
            width: parent.width - 2 * x
            spacing: Theme.spaceL

            Row {
                width: parent.width
                spacing: Theme.spaceM

                MeetingSign { id: sign }
                OutsideText {
                    anchors.verticalCenter: parent.verticalCenter
                    width: parent.width - sign.width - parent.spacing
                    written: panel.meeting.title ?? ""
                    font.pixelSize: Theme.labelSize
                    font.weight: Font.DemiBold
                    wrapMode: Text.Wrap
                    maximumLineCount: 2
                }
            }
            AppDivider { width: parent.width }
            Repeater {
                model: panel.meetings.shownFacts

                Row {
                    id: fact

                    required property var modelData

                    width: facts.width
                    spacing: Theme.spaceS
                    Accessible.role: Accessible.StaticText
                    Accessible.name: modelData.label + ": " + modelData.value

                    Rectangle {
                        id: box
                        width: 32
                        height: 32
                        radius: Theme.radius
                        color: Theme.field
                        Icon {
                            anchors.centerIn: parent
                            name: fact.modelData.icon
                            size: 17
                            color: Theme.textSoft
                        }
                    }
                    AppText {
                        id: label
                        anchors.verticalCenter: box.verticalCenter
                        // The longest word of all languages stays whole.
                        width: 92
                        text: fact.modelData.label
                        soft: true
                        font.pixelSize: Theme.smallSize
                    }
                    OutsideText {
                        anchors.verticalCenter: box.verticalCenter
                        width: parent.width - box.width - label.width - 2 * parent.spacing
                        written: fact.modelData.value
                        font.pixelSize: Theme.smallSize
                        font.weight: Font.Medium
                        wrapMode: Text.Wrap
                        maximumLineCount: 2
                    }
                }
            }
            AppButton {
                width: parent.width
                compact: true
                kind: AppButton.Neutral
                text: Texts.meeting_showDetails
                onClicked: panel.actions.openMeeting(panel.meeting.meetingUuid)
            }
        }
    }
}
