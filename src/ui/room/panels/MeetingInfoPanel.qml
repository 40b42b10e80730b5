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
    bodyHeight: scroll.contentHeight

    MeetingInfoModel {
        id: info
        meetingId: panel.meetingId
    }

    PanelScroll {
        id: scroll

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

                        readonly property string escaped: field.modelData.value.replace(/&/g, "&amp;").replace(/</g, "&lt;")

                        anchors.left: parent.left
                        anchors.verticalCenter: parent.verticalCenter
                        // As wide as its text: digits alone know no side to stand at.
                        width: Math.min(Math.ceil(implicitWidth), parent.width - (copy.visible ? copy.width + Theme.spaceS : 0))
                        text: `<p dir="ltr">${escaped}</p>`
                        readOnly: true
                        selectByMouse: !LastInput.finger
                        wrapMode: TextEdit.WrapAnywhere
                        textFormat: TextEdit.RichText
                        color: Theme.text
                        selectionColor: Theme.primary
                        selectedTextColor: Theme.primaryInk
                        font.pixelSize: Theme.bodySize
                        horizontalAlignment: Text.AlignLeft
                        activeFocusOnTab: false
                        Accessible.role: Accessible.StaticText
                        Accessible.name: field.modelData.label + ": " + field.modelData.value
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
