import QtQuick
import Palvora.Theme

// What a column shows of a row.
Item {
    id: cell

    required property TableColumn modelData
    property var row
    property bool strong: false

    implicitHeight: content.height

    Loader {
        id: content

        property var row
        // A row that is taken away keeps its values until its cells are gone.
        Binding on row {
            when: cell.row !== null && cell.row !== undefined
            value: cell.row
            restoreMode: Binding.RestoreNone
        }
        property real room: cell.width

        anchors.left: parent.left
        sourceComponent: cell.modelData.cell ?? text
    }

    Component {
        id: text
        Column {
            width: cell.width
            spacing: Theme.spaceXxs
            OutsideText {
                width: parent.width
                written: cell.modelData.textOf(cell.row)
                font.weight: cell.strong ? Font.DemiBold : Font.Normal
            }
            OutsideText {
                width: parent.width
                written: cell.modelData.noteOf(cell.row)
                visible: text !== ""
                soft: true
                font.pixelSize: Theme.smallSize
            }
        }
    }
}
