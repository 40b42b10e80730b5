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
    property alias button: button

    signal picked()

    // The arrows lead to the lines beside this one, which stand in the same column.
    function step(by: int) {
        const lines = Array.from(parent.children).filter(item => item instanceof ChoiceLine);
        const next = lines[(lines.indexOf(line) + by + lines.length) % lines.length];
        next.button.forceActiveFocus(Qt.TabFocusReason);
        next.picked();
    }

    spacing: Theme.spaceS

    AppRadioButton {
        id: button
        horizontalPadding: 0
        verticalPadding: (Theme.controlHeight - 20) / 2
        text: line.text
        spacing: text === "" ? 0 : 10
        Accessible.name: line.name
        checked: line.chosen
        onClicked: {
            checked = Qt.binding(() => line.chosen);
            line.picked();
        }
        Keys.onUpPressed: line.step(-1)
        Keys.onDownPressed: line.step(1)
    }
}
