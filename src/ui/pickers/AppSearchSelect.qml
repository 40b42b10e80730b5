import QtQuick
import Palvora.Pickers

// One of a long list, found by typing: time zones, countries. `options` are texts, or objects with
// `text` and `value`. Whoever uses it takes over what was picked.
PickerBox {
    id: control

    property alias options: choices.options
    property alias value: choices.value

    signal picked(var value)

    text: choices.text
    opened: popup.visible
    onClicked: popup.openBeside(box, "")
    onTyped: text => popup.openBeside(box, text)

    SearchedChoices {
        id: choices
    }
    SearchPopup {
        id: popup
        choices: choices
        onPicked: value => control.picked(value)
    }
}
