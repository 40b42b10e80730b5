import QtQuick
import Palvora.Model
import Palvora.Widgets

// Several lines of a form, tied to the model's FormField.
AppTextArea {
    id: control

    required property FormField field

    text: field.text
    errorText: field.error
    onTextChanged: field.text = text

    Connections {
        target: control.field
        function onFocusWanted() {
            control.input.forceActiveFocus(Qt.TabFocusReason);
        }
    }
}
