import QtQuick
import Palvora.Theme
import Palvora.Widgets

// One of several inside a line of a form. An option is {value, text}.
AppSelect {
    id: select

    required property var value
    required property var options

    signal chosen(var value)

    // The numbers from 1 to `last`, and whatever is chosen already.
    function numbers(last: int): var {
        return Array.from({ length: Math.max(last, value) }, (_, i) => ({ value: i + 1, text: String(i + 1) }));
    }
    // What is shown is what is chosen.
    readonly property int wanted: options.findIndex(option => option.value === value)
    function settle() {
        currentIndex = Qt.binding(() => wanted);
    }

    // Whatever the language, the longest option is whole.
    property real least: 84
    readonly property real longest: Math.max(0, ...options.map(option => metrics.advanceWidth(option.text)))
    width: Math.max(least, Math.ceil(longest) + 2 * Theme.spaceL + Theme.spaceXl + 1)
    FontMetrics {
        id: metrics
        font: select.box.font
    }
    model: options.map(option => option.text)
    onModelChanged: settle()
    onActivated: index => {
        chosen(options[index].value);
        settle();
    }
}
