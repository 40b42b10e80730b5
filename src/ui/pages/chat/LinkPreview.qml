import QtQuick
import Palvora.Pages.Chat
import Palvora.Theme
import Palvora.Widgets

// A card for the page behind a link.
Pressable {
    id: card

    required property string meetingId
    required property string link
    required property color ink
    required property color softInk
    required property color accent
    readonly property bool known: page.known

    text: page.title || page.site
    radius: 10
    implicitHeight: column.implicitHeight
    onClicked: MessageText.openLink(link)
    Accessible.role: Accessible.Link

    LinkPreviewModel {
        id: page
        meetingId: card.meetingId
        link: card.link
    }
    contentItem: Column {
        id: column

        Image {
            width: card.width
            height: visible ? 120 : 0
            visible: status === Image.Ready
            source: WebPictures.source(page.picture)
            sourceSize.width: 500
            fillMode: Image.PreserveAspectCrop
            asynchronous: true
            clip: true
        }
        Column {
            padding: 9
            spacing: Theme.spaceXxs

            AppText {
                width: card.width - 18
                text: page.site.toUpperCase()
                color: card.accent
                font.pixelSize: 10
                font.weight: Font.Bold
                font.letterSpacing: 0.4
                wrapMode: Text.NoWrap
                elide: Text.ElideRight
            }
            AppText {
                width: card.width - 18
                visible: text !== ""
                text: page.title
                color: card.ink
                font.pixelSize: Theme.smallSize
                font.weight: Font.Bold
                maximumLineCount: 2
                elide: Text.ElideRight
            }
            AppText {
                width: card.width - 18
                visible: text !== ""
                text: page.description
                color: card.softInk
                font.pixelSize: Theme.tinySize
                maximumLineCount: 2
                elide: Text.ElideRight
            }
        }
    }
    background: Rectangle {
        radius: card.radius
        color: Qt.alpha(card.accent, card.hovered ? 0.18 : 0.12)
    }
}
