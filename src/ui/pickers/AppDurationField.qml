import QtQuick
import Palvora.Pickers
import Palvora.Widgets

// A length of time in minutes, changed in a small dialog. Whoever uses it takes over what was picked.
PickerBox {
    id: control

    property int minutes: 0
    // What may be picked at most.
    property int longest: 12 * 60
    // "2h" in place of "2 hours".
    property bool brief: false

    signal picked(int minutes)

    text: brief ? choice.brief : choice.words
    onClicked: Modals.show(dialog, { hours: Math.floor(minutes / 60), minutes: minutes % 60, longest }, answer => {
        if (answer !== undefined)
            control.picked(answer);
    })

    DurationChoice {
        id: choice
        minutes: control.minutes
    }
    Component {
        id: dialog
        DurationDialog {}
    }
}
