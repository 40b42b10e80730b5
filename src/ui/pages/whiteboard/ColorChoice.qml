import QtQuick
import Palvora.Texts
import Palvora.Widgets

// The palette.
Flow {
    id: choice

    required property color current
    property real diameter: 26

    signal chosen(color value)

    Accessible.role: Accessible.Grouping
    Accessible.name: Texts.room_whiteboardColor

    Repeater {
        model: ["#2B2B2B", "#E11D48", "#2563EB", "#16A34A", "#F59E0B", "#7C3AED"]

        Pressable {
            id: one

            required property color modelData

            implicitWidth: choice.diameter
            implicitHeight: choice.diameter
            radius: choice.diameter / 2
            ringGap: 2
            Accessible.role: Accessible.RadioButton
            Accessible.name: modelData.toString()
            Accessible.checked: swatch.selected
            background: Swatch {
                id: swatch
                color: one.modelData
                diameter: choice.diameter
                selected: Qt.colorEqual(one.modelData, choice.current)
            }
            onClicked: choice.chosen(modelData)
        }
    }
}
