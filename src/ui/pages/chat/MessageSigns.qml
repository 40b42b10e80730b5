import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Small signs beside a message: whether it is marked, whether it has been read.
Row {
    id: signs

    required property Item message

    signal readersWanted(var item)

    spacing: Theme.spaceXs
    height: 20

    Icon {
        anchors.verticalCenter: parent.verticalCenter
        visible: signs.message.bookmarked
        name: "bookmark-simple-fill"
        size: 13
        color: Theme.primary
    }
    Icon {
        anchors.verticalCenter: parent.verticalCenter
        visible: signs.message.own && signs.message.stored && !signs.message.deleted && signs.message.seenCount === 0
        name: "check"
        size: 13
        color: Theme.textHint
    }
    Pressable {
        id: seen
        anchors.verticalCenter: parent.verticalCenter
        visible: signs.message.seenCount > 0
        text: Texts.chat_seenBy(signs.message.seenCount)
        implicitWidth: face.implicitWidth
        implicitHeight: 20
        // Tab leads there from the message that the arrow keys have chosen.
        focusPolicy: signs.message.current ? Qt.TabFocus : Qt.NoFocus
        onClicked: signs.readersWanted(seen)

        contentItem: Item {
            Row {
                id: face
                anchors.verticalCenter: parent.verticalCenter
                spacing: Theme.spaceXxs

                Icon {
                    anchors.verticalCenter: parent.verticalCenter
                    name: "checks"
                    size: 15
                    color: Theme.seen
                }
                AppText {
                    anchors.verticalCenter: parent.verticalCenter
                    visible: signs.message.seenCount > 1
                    text: signs.message.seenCount
                    font.pixelSize: Theme.tinySize
                    color: Theme.seen
                }
            }
        }
    }
}
