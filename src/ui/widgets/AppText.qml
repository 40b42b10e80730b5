import QtQuick
import Palvora.Theme

Text {
    property bool soft: false

    color: soft ? Theme.textSoft : Theme.text
    font.pixelSize: Theme.bodySize
    // Aligned with the layout, not with the script of the text.
    horizontalAlignment: Text.AlignLeft
    verticalAlignment: Text.AlignVCenter
    wrapMode: Text.Wrap
    textFormat: Text.PlainText
}
