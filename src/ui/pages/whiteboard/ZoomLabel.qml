import QtQuick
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
        color: label.tools.isDefaultView ? "#B3FFFFFF" : "#FFFFFF"
        font.pixelSize: 11
        font.weight: Font.Medium
    }
    onClicked: tools.fit()
    onPressAndHold: tools.resetView()
}
