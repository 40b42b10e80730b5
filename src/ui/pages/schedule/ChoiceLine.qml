import QtQuick
import Palvora.Theme
import Palvora.Widgets

// One of several ways, followed by the controls that belong to it.
Flow {
    id: line

    property string text
    // What screen readers call it, where the words stand in the controls.
    property string name: text
    required property bool chosen

    signal picked()

    spacing: Theme.spaceS

    AppRadioButton {
        horizontalPadding: 0
        verticalPadding: (Theme.controlHeight - 20) / 2
        text: line.text
        Accessible.name: line.name
        checked: line.chosen
        onClicked: {
            checked = Qt.binding(() => line.chosen);
            line.picked();
        }
    }
}
