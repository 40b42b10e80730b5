import QtQuick
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The conversations in a row: everybody's, then the direct ones. The last button starts another.
Item {
    id: tabs

    required property ChatPanelModel chat

    signal chosen()

    function show(index: int) {
        list.positionViewAtIndex(index, ListView.Contain);
    }

    implicitHeight: 46

    ListView {
        id: list
        anchors.left: parent.left
        anchors.right: start.visible ? start.left : parent.right
        height: 34
        leftMargin: Theme.spaceM
        rightMargin: Theme.spaceS
        orientation: ListView.Horizontal
        spacing: Theme.spaceSign
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        model: tabs.chat.conversations
        Unasked.rows: tabs.chat.conversations
        Accessible.role: Accessible.PageTabList
        Accessible.name: Texts.chat_to

        delegate: ConversationTab {
            required property int index

            selected: chatId === tabs.chat.peer
            onClicked: {
                tabs.chat.select(chatId);
                tabs.chosen();
            }
            // Keys go on from here, also to tabs that are out of sight.
            onActiveFocusChanged: if (activeFocus) list.currentIndex = index
        }

        WheelHandler {
            acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
            orientation: Qt.Vertical
            onWheel: event => {
                const by = (Texts.rightToLeft ? 1 : -1) * event.angleDelta.y / 2;
                const first = list.originX - list.leftMargin;
                const last = Math.max(first, list.originX + list.contentWidth + list.rightMargin - list.width);
                list.contentX = Math.max(first, Math.min(last, list.contentX + by));
            }
        }
    }
    Pressable {
        id: start

        // Its word gives way to the conversations.
        readonly property bool worded: list.contentWidth + word.implicitWidth + 5 * Theme.spaceL < tabs.width

        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceS
        implicitWidth: contentItem.implicitWidth + 2 * padding
        height: 34
        padding: Theme.spaceS
        radius: height / 2
        visible: tabs.chat.canStartConversation
        text: Texts.chat_newChat
        menuOpen: picker.visible
        onClicked: picker.openAt(start)

        contentItem: Row {
            spacing: Theme.spaceSign

            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: "note-pencil"
                color: Theme.textSoft
            }
            AppText {
                id: word
                anchors.verticalCenter: parent.verticalCenter
                visible: start.worded
                text: start.text
                soft: true
                font.pixelSize: Theme.smallSize
                wrapMode: Text.NoWrap
            }
        }
        background: Rectangle {
            radius: start.radius
            color: start.hovered ? Theme.field : "transparent"
        }
        ButtonTip {
            control: start
            text: start.worded ? "" : start.text
        }
    }
    PeoplePicker {
        id: picker
        chat: tabs.chat
        onPicked: chatId => {
            tabs.chat.select(chatId);
            tabs.chosen();
        }
    }
    AppDivider {
        width: parent.width
        anchors.bottom: parent.bottom
    }
}
