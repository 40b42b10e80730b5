import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// How large the board is shown. A press shows all that is drawn, a long one the whole board.
ToolButton {
    id: label

    required property WhiteboardToolbarModel tools

    text: Texts.room_whiteboardFit
    implicitWidth: 44
    implicitHeight: 32
    face: AppText {
        text: label.tools.zoomPercent + "%"
        color: label.tools.isDefaultView ? Theme.textSoft : Theme.text
        font.pixelSize: Theme.tinySize
        font.weight: Font.Medium
    }
    onClicked: tools.fit()
    onPressAndHold: tools.resetView()
}
