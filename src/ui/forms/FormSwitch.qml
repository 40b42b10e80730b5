import QtQuick
import Palvora.Forms
import Palvora.Model
import Palvora.Widgets

// Yes or no in a form: tied to the model's FormChoice, or to `value` and chosen().
FormRow {
    id: row

    property FormChoice field
    property bool value: field?.value ?? false

    named: true

    signal chosen(bool value)
    onChosen: value => { if (field) field.value = value; }

    AppSwitch {
        horizontalPadding: 0
        text: row.text
        value: row.value
        onToggleRequested: value => row.chosen(value)
    }
}
