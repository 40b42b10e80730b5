import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Texts
import Palvora.Theme

// All tools; a low window keeps the less used ones in a sheet.
ToolStrip {
    id: strip

    required property WhiteboardToolbarModel tools
    required property bool compact

    signal moreWanted

    component Tool: ToolButton {
        required property string tool
        enabled: strip.tools.canDraw
        isChoice: true
        active: strip.tools.tool === tool
        onClicked: strip.tools.tool = tool
    }

    Tool {
        tool: "pen"
        iconName: "pencil-simple"
        text: Texts.room_whiteboardToolPen
    }
    Tool {
        tool: "highlighter"
        iconName: "highlighter"
        text: Texts.room_whiteboardToolHighlighter
    }
    ShapeButton {
        tools: strip.tools
        enabled: strip.tools.canDraw
    }
    Tool {
        tool: "text"
        iconName: "text-t"
        text: Texts.room_whiteboardTextLabel
    }
    Tool {
        tool: "eraser"
        iconName: "eraser"
        text: Texts.room_whiteboardToolEraser
    }
    Tool {
        tool: "hand"
        iconName: "hand-grabbing"
        text: Texts.room_whiteboardToolPan
        enabled: true
    }
    ToolDivider {}
    ChoiceButton {
        id: colors
        enabled: strip.tools.canDraw
        text: Texts.room_whiteboardColor
        face: Swatch {
            color: strip.tools.color
            selected: true
        }
        choices: ColorChoice {
            width: 3 * 26 + 2 * 8 + 24
            padding: Theme.spaceM
            topPadding: Theme.spaceXs
            bottomPadding: Theme.spaceXs
            spacing: Theme.spaceS
            current: strip.tools.color
            onChosen: value => {
                strip.tools.color = value;
                colors.done();
            }
        }
    }
    ChoiceButton {
        id: widths
        enabled: strip.tools.canDraw
        text: Texts.room_whiteboardWidth
        face: WidthDot {
            strokeWidth: strip.tools.strokeWidth
        }
        choices: WidthChoice {
            width: 200
            current: strip.tools.strokeWidth
            onChosen: value => {
                strip.tools.strokeWidth = value;
                widths.done();
            }
        }
    }
    ToolDivider {}
    ToolButton {
        iconName: "arrow-u-up-left"
        text: Texts.room_whiteboardUndo
        enabled: strip.tools.canUndo
        onClicked: strip.tools.undo()
    }
    ToolDivider {}
    end: ToolButton {
        visible: strip.compact
        iconName: "dots-three"
        text: Texts.commonMore
        onClicked: strip.moreWanted()
    }
    ToolButton {
        visible: !strip.compact
        iconName: "minus"
        text: Texts.room_whiteboardZoomOut
        onClicked: strip.tools.zoomOut()
    }
    ZoomLabel {
        visible: !strip.compact
        tools: strip.tools
    }
    ToolButton {
        visible: !strip.compact
        iconName: "plus"
        text: Texts.room_whiteboardZoomIn
        onClicked: strip.tools.zoomIn()
    }
    ToolDivider {
        visible: !strip.compact && strip.tools.leads
    }
    Repeater {
        model: !strip.compact && strip.tools.leads ? HostTools.entries(strip.tools) : []
        ToolButton {
            required property var modelData
            iconName: modelData.icon
            text: modelData.text
            danger: modelData.danger ?? false
            enabled: modelData.enabled ?? true
            onClicked: modelData.run()
        }
    }
}
