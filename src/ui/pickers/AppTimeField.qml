import QtQuick
import Palvora.Pickers

// A time of day, in minutes since midnight: chosen by the quarter of an hour or typed ("930", "9:30
// pm"). Whoever uses it takes over what was picked.
PickerBox {
    id: control

    property int minutes: 0

    signal picked(int minutes)

    text: choices.text
    iconName: "clock"
    opened: popup.visible
    onClicked: popup.openBeside(box, "")
    onTyped: text => popup.openBeside(box, text)

    ClockChoices {
        id: choices
        value: control.minutes
    }
    SearchPopup {
        id: popup
        choices: choices
        onPicked: value => control.picked(value)
    }
}
