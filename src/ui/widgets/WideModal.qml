import QtQuick
import Palvora.Theme

// A page as a floating card in a wide window; the page itself in a narrow one.
Rectangle {
    id: frame

    default property alias page: holder.data
    readonly property bool wide: Theme.wide

    color: Theme.page

    Rectangle {
        id: card
        anchors.centerIn: parent
        width: frame.wide ? Math.min(720, frame.width) - 48 : frame.width
        height: frame.wide ? Math.max(480, Math.min(0.92 * frame.height, 880)) - 48 : frame.height
        radius: frame.wide ? Theme.radiusSheet : 0
        color: Theme.surface

        Shadow {
            visible: frame.wide
            radius: card.radius
            spread: 20
        }
        // The card's own corners show round the page, so that it need not be clipped.
        Item {
            id: holder
            anchors.fill: parent
            anchors.margins: frame.wide ? 6 : 0
            clip: true
        }
    }
}
