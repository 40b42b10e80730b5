import QtQuick
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What a message says, with all that hangs on it.
Rectangle {
    id: bubble

    // The row it stands in.
    required property Item message
    required property real maximumWidth

    readonly property bool own: message.own
    readonly property color ink: own ? Theme.colorInk : Theme.text
    readonly property color softInk: own ? Theme.colorInkSoft : Theme.textSoft
    readonly property color accent: own ? Theme.colorInk : Theme.primary
    readonly property real room: maximumWidth - 24

    width: Math.max(40, column.width + 24)
    height: column.height + 16
    radius: Theme.radiusCard
    opacity: message.sending ? 0.6 : 1
    color: own ? Theme.ownMessage : message.direct ? Theme.directMessage
         : Theme.ofMeeting ? Theme.surface : Theme.field
    border.width: message.direct ? 1 : 0
    border.color: Qt.alpha(Theme.directLine, own ? 1 : 0.5)

    Column {
        id: column
        x: 12
        y: 8
        spacing: Theme.spaceSign
        width: {
            let widest = 0;
            for (const part of [quote, files, text, gone, edited, preview])
                widest = Math.max(widest, part.visible ? Math.ceil(part.item ? part.item.width : part.width) : 0);
            return Math.min(room, widest);
        }
        readonly property real room: bubble.room

        Loader {
            id: quote
            active: bubble.message.quote !== undefined
            visible: active
            sourceComponent: QuoteBlock {
                maximumWidth: bubble.room
                quote: bubble.message.quote
                ink: bubble.ink
                softInk: bubble.softInk
                accent: bubble.accent
            }
        }
        Loader {
            id: files
            active: bubble.message.attachments.length > 0
            visible: active
            sourceComponent: MessageFiles {
                maximumWidth: bubble.room
                attachments: bubble.message.attachments
                meetingId: bubble.message.meetingId
                ink: bubble.ink
                softInk: bubble.softInk
                accent: bubble.accent
            }
        }
        Loader {
            id: text
            active: !bubble.message.deleted && bubble.message.body !== ""
            visible: active
            sourceComponent: MessageBody {
                message: bubble.message
                maximumWidth: bubble.room
                text: MessageText.rich(bubble.message.body, bubble.message.myChatId, bubble.accent, bubble.accent)
                color: bubble.ink
            }
        }
        Row {
            id: gone
            readonly property Item item: null
            visible: bubble.message.deleted
            spacing: Theme.spaceSign

            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: "prohibit"
                size: 14
                color: bubble.softInk
            }
            AppText {
                width: Math.min(Math.ceil(implicitWidth), bubble.room - 20)
                text: Texts.chat_deleted
                color: bubble.softInk
                font.pixelSize: Theme.smallSize
                font.italic: true
            }
        }
        AppText {
            id: edited
            readonly property Item item: null
            anchors.right: parent.right
            visible: bubble.message.edited
            text: Texts.chat_edited
            color: bubble.softInk
            font.pixelSize: Theme.tinySize
            font.italic: true
        }
        Loader {
            id: preview
            active: bubble.message.link !== ""
            visible: item?.known ?? false
            sourceComponent: LinkPreview {
                width: Math.min(250, bubble.room)
                meetingId: bubble.message.meetingId
                link: bubble.message.link
                ink: bubble.ink
                softInk: bubble.softInk
                accent: bubble.accent
            }
        }
    }
}
