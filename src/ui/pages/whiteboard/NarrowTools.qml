import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Texts

// The tools for fingers and small windows: what one needs while drawing, or while looking on.
ToolStrip {
    id: strip

    required property WhiteboardToolbarModel tools
    readonly property bool draws: tools.canDraw

    signal styleWanted
    signal moreWanted

    component Tool: ToolButton {
        property string tool
        side: 44
        isChoice: tool !== ""
        active: isChoice && strip.tools.tool === tool
        onClicked: if (isChoice)
            strip.tools.tool = tool
    }

    Tool {
        visible: strip.draws
        tool: "pen"
        iconName: "pencil-simple"
        text: Texts.room_whiteboardToolPen
    }
    Tool {
        visible: strip.draws
        tool: "highlighter"
        iconName: "highlighter"
        text: Texts.room_whiteboardToolHighlighter
    }
    ShapeButton {
        visible: strip.draws
        side: 44
        tools: strip.tools
    }
    Tool {
        visible: strip.draws
        tool: "text"
        iconName: "text-t"
        text: Texts.room_whiteboardTextLabel
    }
    Tool {
        visible: strip.draws
        tool: "eraser"
        iconName: "eraser"
        text: Texts.room_whiteboardToolEraser
    }
    Tool {
        visible: strip.draws
        text: Texts.room_whiteboardColor
        face: Swatch {
            color: strip.tools.color
            selected: true
        }
        onClicked: strip.styleWanted()
    }
    Tool {
        visible: strip.draws
        iconName: "arrow-u-up-left"
        text: Texts.room_whiteboardUndo
        enabled: strip.tools.canUndo
        onClicked: strip.tools.undo()
    }
    Tool {
        visible: !strip.draws
        tool: "hand"
        iconName: "hand-grabbing"
        text: Texts.room_whiteboardToolPan
    }
    Tool {
        visible: !strip.draws
        iconName: "minus"
        text: Texts.room_whiteboardZoomOut
        onClicked: strip.tools.zoomOut()
    }
    ZoomLabel {
        visible: !strip.draws
        implicitWidth: 52
        implicitHeight: 44
        tools: strip.tools
    }
    Tool {
        visible: !strip.draws
        iconName: "plus"
        text: Texts.room_whiteboardZoomIn
        onClicked: strip.tools.zoomIn()
    }
    end: Tool {
        iconName: "dots-three"
        text: Texts.commonMore
        onClicked: strip.moreWanted()
    }
}
