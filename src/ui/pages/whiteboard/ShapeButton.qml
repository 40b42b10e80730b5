import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Texts

// Rectangles, ellipses, lines and arrows behind one tool.
ChoiceButton {
    id: button

    required property WhiteboardToolbarModel tools

    readonly property var shapes: [
        { tool: "rect", icon: "square", text: Texts.room_whiteboardToolRectangle },
        { tool: "ellipse", icon: "circle", text: Texts.room_whiteboardToolEllipse },
        { tool: "line", icon: "minus", text: Texts.room_whiteboardToolLine },
        { tool: "arrow", icon: "arrow-right", text: Texts.room_whiteboardToolArrow }
    ]
    readonly property var current: shapes.find(shape => shape.tool === tools.tool)

    text: Texts.room_whiteboardToolShape
    iconName: (current ?? shapes[0]).icon
    isChoice: true
    active: current !== undefined
    choices: Column {
        Repeater {
            model: button.shapes
            SheetRow {
                required property var modelData
                width: 200
                iconName: modelData.icon
                text: modelData.text
                onClicked: {
                    button.tools.tool = modelData.tool;
                    button.done();
                }
            }
        }
    }
}
