import QtQuick
import Palvora.Model
import Palvora.Theme
import Palvora.Widgets

// A field of a form, tied to the model's FormField. Enter leads to the next one; in the last it submits.
AppTextField {
    id: control

    required property FormField field
    property Item next
    // Takes the keyboard when its part of the page appears.
    property bool first: false

    signal submitted()

    text: field.text
    errorText: field.error
    fill: Theme.surface
    radius: Theme.radiusCard
    fieldHeight: 48
    onTextChanged: {
        const typed = text;
        const place = input.cursorPosition;
        field.text = typed;
        // The model writes some texts its own way, which puts the cursor at their end.
        if (text !== typed)
            input.cursorPosition = place;
    }
    onVisibleChanged: if (first && visible) forceActiveFocus()
    onAccepted: next ? next.forceActiveFocus(Qt.TabFocusReason) : submitted()

    // The field has dealt with it.
    Keys.onReturnPressed: {}
    Keys.onEnterPressed: {}

    Connections {
        target: control.field
        function onFocusWanted() {
            control.input.forceActiveFocus(Qt.TabFocusReason);
        }
    }
}
