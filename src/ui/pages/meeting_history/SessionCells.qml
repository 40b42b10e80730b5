import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A line of the table of sessions: its head, or a session.
Row {
    id: cells

    // For each column {text}, and where it has them {note, icon}.
    required property var columns
    property bool head: false

    readonly property var shares: [170, 146, 97, 97]
    readonly property real whole: shares.reduce((sum, share) => sum + share)

    spacing: Theme.spaceS

    Repeater {
        model: cells.columns.length

        Row {
            id: cell

            required property int index
            readonly property var column: cells.columns[index] ?? ({})

            anchors.verticalCenter: parent?.verticalCenter
            width: (cells.width - 3 * cells.spacing) * cells.shares[index] / cells.whole
            spacing: Theme.spaceXs

            Icon {
                id: sign
                anchors.verticalCenter: parent.verticalCenter
                visible: name !== ""
                name: cell.column.icon ?? ""
                size: 14
                color: Theme.textSoft
            }
            Column {
                width: parent.width - (sign.visible ? sign.width + parent.spacing : 0)
                spacing: Theme.spaceXxs

                OutsideText {
                    width: parent.width
                    written: cell.column.text ?? ""
                    color: cells.head ? Theme.textSoft : Theme.text
                    font.pixelSize: cells.head ? Theme.smallSize : Theme.bodySize
                    font.weight: cells.head || cell.index < 2 ? Font.DemiBold : Font.Normal
                }
                AppText {
                    width: parent.width
                    visible: text !== ""
                    text: cell.column.note ?? ""
                    soft: true
                    font.pixelSize: Theme.smallSize
                    wrapMode: Text.NoWrap
                    elide: Text.ElideRight
                }
            }
        }
    }
}
