import QtQuick
import Palvora.RoomKit
import Palvora.Theme
import Palvora.Widgets

// Where the messages of RoomToasts appear, with their buttons beside the text or, when it is narrow,
// below it.
TopNotice {
    id: toast

    // In the window: it stands in the middle of its top.
    required property rect place

    readonly property real inner: Math.min(400, place.width - 32) - 28
    readonly property bool narrow: actions.count > 0 && inner < 320

    messages: RoomToasts
    visible: RoomToasts.visible
    x: Math.round(place.x + (place.width - width) / 2)
    y: place.y + Theme.spaceL
    width: (narrow ? inner : Math.min(inner, measure.implicitWidth + 1 + actions.space)) + 28
    height: Math.max(message.height, narrow ? 0 : buttons.height) + (narrow ? buttons.height + 8 : 0) + 16
    horizontalPadding: 14
    verticalPadding: 8

    background: Rectangle {
        radius: Theme.radiusCard
        color: Theme.snack
        border.width: 1
        border.color: Theme.colorLine
    }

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
    contentItem: Item {
        Spoken.news: RoomToasts.message

        AppText {
            id: message
            anchors.left: parent.left
            y: toast.narrow ? 0 : (parent.height - height) / 2
            width: parent.width - (toast.narrow ? 0 : actions.space)
            text: RoomToasts.message
            color: Theme.colorInk
            lineHeight: 1.25
            // Long names leave the controls of the small window free.
            maximumLineCount: 7
            elide: Text.ElideRight
        }
        Row {
            id: buttons
            anchors.right: parent.right
            y: toast.narrow ? parent.height - height : (parent.height - height) / 2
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
                grave: true
                onClicked: RoomToasts.choosePrimary()
            }
        }
    }
}
