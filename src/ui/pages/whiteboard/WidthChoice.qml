import QtQuick
import Palvora.Texts

// Thin, medium and thick.
Column {
    id: choice

    required property int current

    signal chosen(int value)

    Repeater {
        model: [Texts.room_whiteboardWidthThin, Texts.room_whiteboardWidthMedium, Texts.room_whiteboardWidthThick]
        SheetRow {
            id: one

            required property int index
            required property string modelData

            width: choice.width
            text: modelData
            isChoice: true
            isCurrent: index === choice.current
            face: WidthDot {
                strokeWidth: one.index
            }
            onClicked: choice.chosen(index)
        }
    }
}
