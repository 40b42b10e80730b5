import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Texts
import Palvora.Theme

// The tools for which the bar has no room.
ToolSheet {
    id: sheet

    required property WhiteboardToolbarModel tools
    // As they are when the sheet opens.
    property var hostEntries: []

    onAboutToShow: hostEntries = tools.leads ? HostTools.entries(tools) : []

    component Action: SheetRow {
        property var run
        width: parent.width
        onClicked: {
            sheet.close();
            run();
        }
    }

    SheetHeading {
        text: Texts.room_whiteboardSectionView
    }
    Action {
        iconName: "hand-grabbing"
        text: Texts.room_whiteboardToolPan
        visible: sheet.tools.canDraw
        run: () => sheet.tools.tool = "hand"
    }
    Action {
        iconName: "corners-out"
        text: Texts.room_whiteboardFit
        run: () => sheet.tools.fit()
    }
    Action {
        iconName: "plus"
        text: Texts.room_whiteboardZoomIn
        run: () => sheet.tools.zoomIn()
    }
    Action {
        iconName: "minus"
        text: Texts.room_whiteboardZoomOut
        run: () => sheet.tools.zoomOut()
    }
    Action {
        iconName: "arrow-counter-clockwise"
        text: Texts.room_whiteboardResetZoom
        run: () => sheet.tools.resetView()
    }
    SheetHeading {
        topPadding: Theme.spaceL
        text: Texts.room_whiteboardSectionModeration
        visible: sheet.hostEntries.length > 0
    }
    Repeater {
        model: sheet.hostEntries
        Action {
            required property var modelData
            iconName: modelData.icon
            text: modelData.text
            danger: modelData.destroys ?? false
            enabled: modelData.enabled ?? true
            run: modelData.run
        }
    }
}
