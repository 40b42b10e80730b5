import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Who has read a message.
AnchoredPopup {
    id: popup

    property var names: []

    function show(item: Item, readers: var) {
        names = readers;
        if (names.length > 0)
            openAt(item);
    }

    contentItem: Flickable {
        implicitWidth: 220
        implicitHeight: column.implicitHeight
        contentHeight: column.implicitHeight
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        Accessible.role: Accessible.Dialog
        Accessible.name: Texts.chat_seenBy(popup.names.length)
        Accessible.description: popup.names.join(", ")

        Column {
            id: column
            width: parent.width

            AppText {
                width: parent.width
                leftPadding: 14
                rightPadding: 14
                topPadding: Theme.spaceXs
                bottomPadding: Theme.spaceSign
                text: Texts.chat_seenBy(popup.names.length)
                soft: true
                font.pixelSize: Theme.captionSize
                font.weight: Font.DemiBold
            }
            Repeater {
                model: popup.names

                Item {
                    required property string modelData

                    width: column.width
                    height: 32

                    Icon {
                        id: ticks
                        anchors.left: parent.left
                        anchors.leftMargin: 14
                        anchors.verticalCenter: parent.verticalCenter
                        name: "checks"
                        size: 16
                        color: Theme.seen
                    }
                    AppText {
                        anchors.left: ticks.right
                        anchors.leftMargin: 10
                        anchors.right: parent.right
                        anchors.rightMargin: 14
                        anchors.verticalCenter: parent.verticalCenter
                        text: parent.modelData
                        wrapMode: Text.NoWrap
                        elide: Text.ElideRight
                    }
                }
            }
        }
    }
}
