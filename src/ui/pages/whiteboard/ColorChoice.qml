import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Theme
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

        T.AbstractButton {
            id: one

            required property color modelData

            implicitWidth: choice.diameter
            implicitHeight: choice.diameter
            focusPolicy: Qt.StrongFocus
            Accessible.role: Accessible.RadioButton
            Accessible.name: modelData.toString()
            Accessible.checked: swatch.selected
            onClicked: choice.chosen(modelData)
            Keys.onReturnPressed: clicked()
            Keys.onEnterPressed: clicked()

            HoverHandler {
                cursorShape: Qt.PointingHandCursor
            }
            background: Swatch {
                id: swatch
                color: one.modelData
                diameter: choice.diameter
                selected: Qt.colorEqual(one.modelData, choice.current)
                FocusRing {
                    control: one
                    colors: Theme.dark
                }
            }
        }
    }
}
