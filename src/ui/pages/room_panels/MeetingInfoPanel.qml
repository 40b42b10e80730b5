import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What somebody needs to join this meeting.
RoomSidePanel {
    id: panel

    required property string meetingId

    title: info.title

    MeetingInfoModel {
        id: info
        meetingId: panel.meetingId
    }

    PanelScroll {
        Repeater {
            model: info.fields

            Column {
                id: field

                required property var modelData

                width: parent.width
                spacing: Theme.spaceXs

                AppText {
                    width: parent.width
                    text: field.modelData.label
                    soft: true
                    font.pixelSize: Theme.captionSize
                }
                Item {
                    width: parent.width
                    height: Math.max(value.implicitHeight, copy.visible ? copy.height : 0)

                    // Ids, numbers and links read from left to right in every language.
                    TextEdit {
                        id: value
                        anchors.left: parent.left
                        anchors.right: copy.visible ? copy.left : parent.right
                        anchors.rightMargin: copy.visible ? Theme.spaceS : 0
                        anchors.verticalCenter: parent.verticalCenter
                        text: field.modelData.value
                        readOnly: true
                        selectByMouse: true
                        wrapMode: TextEdit.WrapAnywhere
                        textFormat: TextEdit.PlainText
                        color: Theme.text
                        selectionColor: Theme.primary
                        selectedTextColor: Theme.primaryInk
                        font.pixelSize: Theme.bodySize
                        horizontalAlignment: Text.AlignLeft
                        activeFocusOnTab: false
                        Accessible.role: Accessible.StaticText
                        Accessible.name: field.modelData.label + ": " + text
                    }
                    AppIconButton {
                        id: copy
                        anchors.right: parent.right
                        anchors.verticalCenter: parent.verticalCenter
                        iconName: "room/copy"
                        iconSize: 16
                        tint: Theme.text
                        text: Texts.room_copyInviteLink
                        visible: field.modelData.isLink
                        onClicked: info.copyLink()
                    }
                }
            }
        }
        Item {
            width: parent.width
            height: all.height

            AppButton {
                id: all
                anchors.left: parent.left
                kind: AppButton.Secondary
                compact: true
                iconName: "copy"
                text: Texts.room_copyInfo
                onClicked: info.copyAll()
            }
        }
    }
}
