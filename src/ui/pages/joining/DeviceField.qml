import QtQuick
import Palvora.Widgets

// A device out of [{value, text}].
AppSelect {
    id: field

    required property var entries
    required property string chosen

    signal picked(string id)

    model: entries
    textRole: "text"
    valueRole: "value"
    currentIndex: Math.max(0, entries.findIndex(entry => entry.value === chosen))
    onActivated: index => picked(entries[index].value)
}
