import QtQuick
import Palvora.Theme

// Rows that belong together, with lines between them, on a card with its title above: settings, and
// long forms in a narrow window.
Column {
    id: section

    property string title
    // A line of explanation below the title.
    property string note
    default property alias rows: body.data

    width: parent ? parent.width : implicitWidth
    spacing: Theme.spaceS

    AppText {
        width: parent.width
        text: section.title
        visible: text !== ""
        font.pixelSize: Theme.labelSize
        font.weight: Font.DemiBold
        Accessible.role: Accessible.Heading
        Accessible.name: text
    }
    AppText {
        width: parent.width
        text: section.note
        visible: text !== ""
        soft: true
        font.pixelSize: Theme.smallSize
    }
    Rectangle {
        width: parent.width
        height: body.height
        radius: Theme.radiusCard
        color: Theme.surface
        border.width: 1
        border.color: Theme.border

        Column {
            id: body
            width: parent.width
        }
        // Not on the cards themselves, as rows come and go.
        Repeater {
            model: Array.from(body.children).filter(row => row.visible && row.height > 0 && row.y > 0)
            AppDivider {
                required property var modelData
                x: Theme.spaceL
                y: modelData.y
                width: parent.width - 2 * x
            }
        }
    }
}
