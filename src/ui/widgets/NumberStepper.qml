import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// A whole number from `minimum` to `maximum`: typed, or changed with the buttons and the keys Up and Down.
// It keeps none of its own: whoever uses it takes over what it asks for.
FocusScope {
    id: control

    required property int value
    required property int maximum
    property int minimum: 0
    // What the buttons are called.
    property string lessText: "−"
    property string moreText: "+"

    signal changeRequested(int value)

    function ask(number: int) {
        const allowed = Math.max(minimum, Math.min(maximum, number));
        input.text = allowed;
        if (allowed !== value)
            changeRequested(allowed);
    }
    // What was typed counts once it is complete: on Enter, and when the field is left.
    function commit() {
        ask(shown());
    }
    function shown(): int {
        return input.text === "" ? value : Number(input.text);
    }

    onValueChanged: if (!input.activeFocus) input.text = value
    implicitWidth: row.width
    implicitHeight: 36
    activeFocusOnTab: false
    // The name goes to the field.
    Accessible.ignored: true

    FieldFrame {
        anchors.fill: parent
        active: input.activeFocus
        hovered: input.hovered
    }
    Row {
        id: row
        height: parent.height

        component StepButton: AppIconButton {
            property int step

            height: row.height
            iconSize: 16
            padding: Theme.spaceS
            rapid: true
            autoRepeat: true
            focusPolicy: Qt.NoFocus
            onClicked: control.ask(control.shown() + step)
        }

        StepButton {
            iconName: "minus"
            text: control.lessText
            step: -1
            enabled: control.value > control.minimum
        }
        T.TextField {
            id: input
            objectName: "number"
            width: 34
            height: parent.height
            focus: true
            text: control.value
            horizontalAlignment: TextInput.AlignHCenter
            verticalAlignment: TextInput.AlignVCenter
            font.family: Theme.fontFamily
            font.pixelSize: Theme.bodySize
            font.weight: Font.DemiBold
            color: Theme.text
            selectionColor: Theme.primary
            selectedTextColor: Theme.primaryInk
            selectByMouse: true
            inputMethodHints: Qt.ImhDigitsOnly
            maximumLength: String(control.maximum).length
            validator: DigitsOnly {}
            readonly property int spokenRole: Accessible.SpinBox
            // What screen readers say after the name.
            readonly property int value: control.value
            readonly property int stepSize: 1
            Accessible.name: control.Accessible.name
            onAccepted: control.commit()
            onActiveFocusChanged: activeFocus ? selectAll() : control.commit()
            Keys.onUpPressed: control.ask(control.shown() + 1)
            Keys.onDownPressed: control.ask(control.shown() - 1)
        }
        StepButton {
            iconName: "plus"
            text: control.moreText
            step: 1
            enabled: control.value < control.maximum
        }
    }
}
