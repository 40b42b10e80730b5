import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Texts

// Colour and stroke width, for narrow windows.
ToolSheet {
    id: sheet

    required property WhiteboardToolbarModel tools

    SheetHeading {
        text: Texts.room_whiteboardColor
    }
    ColorChoice {
        width: parent.width
        leftPadding: 16
        rightPadding: 16
        topPadding: 4
        spacing: 12
        diameter: 34
        current: sheet.tools.color
        onChosen: value => {
            sheet.tools.color = value;
            sheet.close();
        }
    }
    SheetHeading {
        topPadding: 16
        text: Texts.room_whiteboardWidth
    }
    WidthChoice {
        width: parent.width
        current: sheet.tools.strokeWidth
        onChosen: value => {
            sheet.tools.strokeWidth = value;
            sheet.close();
        }
    }
}
