import QtQuick
import Palvora.MeetingShare
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The inside of the dialog of showShareMeetingDialog().
Column {
    id: dialog

    property alias meeting: invitation.meeting
    property alias openMeetingId: invitation.openMeetingId
    readonly property bool roomy: Theme.wide && Window.height >= 700
    readonly property real maximumWidth: 513

    signal finished(var answer)

    width: parent ? parent.width : implicitWidth
    spacing: roomy ? Theme.spaceXl : Theme.spaceL
    Accessible.role: Accessible.Dialog
    Accessible.name: Texts.qr_dialogTitle

    ShareDialogModel { id: invitation }

    Item {
        id: top
        width: parent.width
        height: Math.max(sign.height, heading.height)

        Icon {
            id: sign
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            name: "meetings/qr_header"
            size: 48
            color: Theme.primary
        }
        Column {
            id: heading
            anchors.left: sign.right
            anchors.leftMargin: Theme.spaceM
            anchors.right: cross.left
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            spacing: Theme.spaceXxs

            AppText {
                width: parent.width
                text: Texts.qr_dialogTitle
                font.pixelSize: Theme.headingSize
                font.weight: Font.DemiBold
                wrapMode: Text.NoWrap
                elide: Text.ElideRight
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            OutsideText {
                width: parent.width
                written: invitation.title
                soft: true
            }
        }
        AppIconButton {
            id: cross
            anchors.right: parent.right
            iconName: "x"
            iconSize: 16
            text: Texts.commonClose
            onClicked: dialog.finished(undefined)
        }
    }

    // White in the dark as well: scanners look for dark dots on a light ground.
    Rectangle {
        // In a low window the code leaves room for everything else, and for the dialog's edges.
        readonly property real others: top.height + list.height + foot.height + 3 * dialog.spacing + 2 * Theme.spaceXl
        readonly property real room: Math.min(0.72 * (dialog.Window.width - 80), dialog.Window.height - others - 48)

        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.max(120, Math.min(dialog.roomy ? 237 : 200, room))
        height: width
        radius: Theme.radius
        color: "#FFFFFF"

        QrCode {
            anchors.fill: parent
            text: invitation.joinLink
            Accessible.role: Accessible.Graphic
            Accessible.name: Texts.qr_dialogTitle
        }
    }

    Column {
        id: list
        width: parent.width
        spacing: dialog.roomy ? Theme.spaceL : Theme.spaceS

        Repeater {
            model: invitation.fields

            Item {
                id: field

                required property var modelData

                width: parent.width
                height: Math.max(texts.height, copy.height)

                Column {
                    id: texts
                    anchors.left: parent.left
                    anchors.right: copy.left
                    anchors.rightMargin: Theme.spaceS
                    anchors.verticalCenter: parent.verticalCenter
                    spacing: Theme.spaceXs

                    AppText {
                        width: parent.width
                        text: field.modelData.label
                        soft: true
                        font.pixelSize: dialog.roomy ? Theme.smallSize : Theme.captionSize
                    }
                    AppText {
                        width: parent.width
                        // The mark keeps numbers and links from left to right in every language.
                        text: "\u200E" + field.modelData.value
                        font.pixelSize: dialog.roomy ? Theme.labelSize : Theme.bodySize
                        wrapMode: Text.NoWrap
                        elide: Text.ElideRight
                    }
                }
                CopyButton {
                    id: copy
                    anchors.right: parent.right
                    anchors.verticalCenter: parent.verticalCenter
                    label: field.modelData.label
                    onClicked: invitation.copy(field.modelData.value)
                }
            }
        }
    }

    Item {
        id: foot
        width: parent.width
        height: done.height + Theme.spaceS

        AppButton {
            anchors.right: done.left
            anchors.rightMargin: Theme.spaceM
            anchors.bottom: parent.bottom
            kind: AppButton.Neutral
            compact: true
            text: Texts.qr_share
            onClicked: invitation.share()
        }
        AppButton {
            id: done
            anchors.right: parent.right
            anchors.bottom: parent.bottom
            compact: true
            text: Texts.commonDone
            onClicked: dialog.finished(undefined)
        }
    }
}
