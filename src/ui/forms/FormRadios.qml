import QtQuick
import Palvora.Forms
import Palvora.Model
import Palvora.Widgets

// One of a few in a form: tied to the model's FormChoice, or to `value` and chosen(). The options are
// those of AppRadioGroup.
FormRow {
    id: row

    property FormChoice field
    property var value: field?.value
    property var options: []

    named: true

    signal chosen(var value)
    onChosen: value => { if (field) field.value = value; }

    AppRadioGroup {
        width: Math.min(lineWidth, row.room)
        name: row.text
        options: row.options
        value: row.value
        onChosen: value => row.chosen(value)
    }
}
