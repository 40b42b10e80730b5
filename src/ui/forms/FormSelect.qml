import QtQuick
import Palvora.Forms
import Palvora.Model
import Palvora.Widgets

// One of several in a form: tied to the model's FormChoice, or to `value` and chosen(). An option is
// {value, text}.
FormRow {
    id: row

    property FormChoice field
    property var value: field?.value
    property var options: []
    property real controlWidth: 200

    named: true

    signal chosen(var value)
    onChosen: value => { if (field) field.value = value; }

    AppSelect {
        id: select

        readonly property int wanted: row.options.findIndex(option => option.value === row.value)

        // Below its caption it fills the line, like all that stands there.
        width: row.above || row.needed + row.gap + row.controlWidth > row.room ? row.room : row.controlWidth
        name: row.text
        model: row.options.map(option => option.text)
        // What is shown is what is chosen, also after a choice that was refused.
        function settle() {
            currentIndex = Qt.binding(() => wanted);
        }
        onModelChanged: settle()
        onActivated: index => {
            row.chosen(row.options[index].value);
            settle();
        }
    }
}
