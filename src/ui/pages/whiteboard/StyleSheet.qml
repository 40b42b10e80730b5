import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Texts
import Palvora.Theme

// Colour and stroke width, for narrow windows.
ToolSheet {
    id: sheet

    required property WhiteboardToolbarModel tools

    SheetHeading {
        text: Texts.room_whiteboardColor
    }
    ColorChoice {
        width: parent.width
        leftPadding: Theme.spaceL
        rightPadding: Theme.spaceL
        topPadding: Theme.spaceXs
        spacing: Theme.spaceM
        diameter: 34
        current: sheet.tools.color
        onChosen: value => {
            sheet.tools.color = value;
            sheet.close();
        }
    }
    SheetHeading {
        topPadding: Theme.spaceL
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
