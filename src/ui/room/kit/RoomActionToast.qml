import QtQuick
import Palvora.RoomKit
import Palvora.Theme
import Palvora.Widgets

// Where the messages of RoomToasts appear: at the top of its place, with their buttons beside the
// text or, when it is narrow, below it.
Item {
    id: place

    implicitHeight: box.height
    visible: RoomToasts.visible

    Rectangle {
        id: box

        readonly property real inner: Math.min(400, place.width - 32) - 28
        readonly property bool narrow: actions.count > 0 && inner < 320

        anchors.horizontalCenter: parent.horizontalCenter
        width: (narrow ? inner : Math.min(inner, measure.implicitWidth + 1 + actions.space)) + 28
        height: Math.max(message.height, narrow ? 0 : buttons.height) + (narrow ? buttons.height + 8 : 0) + 16
        radius: Theme.radiusCard
        color: Theme.snack
        border.width: 1
        border.color: Theme.colorLine
        Accessible.role: Accessible.AlertMessage
        Accessible.name: RoomToasts.message

        QtObject {
            id: actions
            readonly property int count: (RoomToasts.primaryLabel !== "") + (RoomToasts.secondaryLabel !== "")
            readonly property real space: count > 0 ? buttons.width + 10 : 0
        }
        // The width the message would like to have.
        AppText {
            id: measure
            text: RoomToasts.message
            wrapMode: Text.NoWrap
            visible: false
        }
        AppText {
            id: message
            anchors.left: parent.left
            anchors.leftMargin: 14
            y: box.narrow ? 8 : (parent.height - height) / 2
            width: box.width - 28 - (box.narrow ? 0 : actions.space)
            text: RoomToasts.message
            color: Theme.colorInk
            lineHeight: 1.25
            Accessible.ignored: true
        }
        Row {
            id: buttons
            anchors.right: parent.right
            anchors.rightMargin: 14
            y: box.narrow ? parent.height - height - 8 : (parent.height - height) / 2
            spacing: 10

            RoomToastButton {
                text: RoomToasts.secondaryLabel
                visible: text !== ""
                onClicked: RoomToasts.chooseSecondary()
            }
            RoomToastButton {
                text: RoomToasts.primaryLabel
                visible: text !== ""
                emphasised: true
                onClicked: RoomToasts.choosePrimary()
            }
        }
    }
}
