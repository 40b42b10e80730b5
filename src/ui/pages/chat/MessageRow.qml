import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// One message with what stands around it: the day above, who wrote it and when, what can be done.
Item {
    id: row

    required property string key
    required property bool isEvent
    required property string day
    required property bool opensGroup
    required property bool own
    required property bool direct
    required property string senderName
    required property string initials
    required property string time
    required property string body
    required property string line
    required property bool deleted
    required property bool edited
    required property bool sending
    required property bool notSent
    required property var quote
    required property var attachments
    required property string link
    required property bool stored
    required property int seenCount
    required property bool bookmarked

    required property string meetingId
    property string myChatId
    property bool current: false
    property bool pointed: false  // the pointer is there
    property var entries: []  // of its menu, once it is pointed at or chosen
    readonly property Item anchor: bubble.item ?? row

    signal menuWanted(var item)
    signal replyWanted()
    signal retryWanted()
    signal readersWanted(var item)

    // What can be done with it may stand over the message above.
    function offersAt(place: point): bool {
        return actions.visible && actions.contains(actions.mapFromItem(parent, place));
    }

    implicitHeight: column.implicitHeight
    z: actions.visible ? 2 : 1
    Accessible.role: Accessible.ListItem
    Accessible.name: isEvent ? line : senderName + ", " + (sending ? Texts.chat_sending : time) + ": " + line

    Column {
        id: column
        x: 12
        width: parent.width - 24

        AppText {
            width: parent.width
            visible: row.day !== ""
            topPadding: Theme.spaceL
            bottomPadding: Theme.spaceXs
            text: row.day
            soft: true
            font.pixelSize: Theme.captionSize
            horizontalAlignment: Text.AlignHCenter
        }
        Loader {
            width: parent.width
            active: row.isEvent
            visible: active
            sourceComponent: EventLine {
                text: row.body
                time: row.time
            }
        }
        Item {
            width: 1
            height: row.opensGroup ? 12 : 2
            visible: !row.isEvent
        }
        MessageHeading {
            width: parent.width
            visible: !row.isEvent && row.opensGroup
            own: row.own
            direct: row.direct
            name: row.senderName
            initials: row.initials
            time: row.sending ? Texts.chat_sending : row.time
        }
        Item {
            width: parent.width
            height: bubble.height
            visible: !row.isEvent

            MessageTap {
                onTapped: row.menuWanted(row.anchor)
            }
            Loader {
                id: bubble
                active: !row.isEvent
                anchors.left: row.own ? undefined : parent.left
                anchors.leftMargin: 38
                anchors.right: row.own ? parent.right : undefined
                sourceComponent: MessageBubble {
                    message: row
                    maximumWidth: Math.min(column.width > 600 ? 460 : 260, column.width - 64)
                }
            }
            MessageSigns {
                id: signs
                anchors.left: row.own ? undefined : bubble.right
                anchors.right: row.own ? bubble.left : undefined
                anchors.margins: Theme.spaceSign
                anchors.bottom: parent.bottom
                message: row
                onReadersWanted: item => row.readersWanted(item)
            }
            MessageActions {
                id: actions

                // Beside the message, or over its upper corner where it leaves no room.
                readonly property bool toLeft: row.own !== Texts.rightToLeft
                readonly property real beside: toLeft ? Math.min(bubble.x, signs.x) - Theme.spaceSign - width
                                                      : Math.max(bubble.x + bubble.width, signs.x + signs.width) + Theme.spaceSign
                readonly property bool fits: beside >= 0 && beside + width <= parent.width
                readonly property real corner: Texts.rightToLeft ? bubble.x + Theme.spaceSign : bubble.x + bubble.width - width - Theme.spaceSign

                x: fits ? beside : corner
                y: fits ? Math.min(4, (bubble.height - height) / 2) : -18
                visible: !row.deleted && (row.pointed || row.current) && (canReply || hasMenu)
                canReply: !row.own && row.entries.some(entry => entry.value === "reply")
                hasMenu: row.sending || row.entries.length > 0
                onReplyWanted: row.replyWanted()
                onMenuWanted: item => row.menuWanted(item)
            }
            TapHandler {
                acceptedButtons: Qt.RightButton
                acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad | PointerDevice.Stylus
                onTapped: row.menuWanted(row.anchor)
            }
        }
        Loader {
            anchors.right: parent.right
            active: row.notSent
            visible: active
            sourceComponent: Row {
                topPadding: Theme.spaceXs
                spacing: Theme.spaceSign

                Icon {
                    name: "warning-circle"
                    size: 14
                    color: Theme.errorText
                }
                AppText {
                    text: Texts.chat_notSent
                    color: Theme.errorText
                    font.pixelSize: Theme.captionSize
                }
                AppLink {
                    text: Texts.commonRetry
                    font.pixelSize: Theme.captionSize
                    onClicked: row.retryWanted()
                }
            }
        }
    }
    Rectangle {
        anchors.fill: parent
        anchors.margins: Theme.spaceXxs
        anchors.topMargin: row.day !== "" ? 36 : 2
        visible: row.current
        radius: Theme.radius
        color: "transparent"
        border.width: 2
        border.color: Theme.primary
    }
}
