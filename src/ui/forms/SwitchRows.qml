import QtQuick
import Palvora.Forms
import Palvora.Theme
import Palvora.Widgets

// The switches of a table, one below the other.
Column {
    id: column

    required property SwitchTable table
    property real horizontalPadding: Theme.spaceM
    // Lines between them, as between the rows of a SectionCard.
    property bool lined: true

    width: parent ? parent.width : implicitWidth

    Repeater {
        model: column.table.rows

        AppSwitchListTile {
            required property int index
            required property var model

            width: column.width
            horizontalPadding: column.horizontalPadding
            text: model.text
            subtitle: [model.description, model.barred].filter(line => line !== "").join("\n")
            value: model.value
            enabled: model.enabled
            // A reason is there to be read.
            opacity: enabled || model.barred !== "" ? 1 : 0.5
            onToggleRequested: value => column.table.turn(index, value)

            AppDivider {
                x: column.horizontalPadding
                width: parent.width - 2 * x
                visible: column.lined && parent.index > 0 && !parent.visualFocus
            }
        }
    }
}
