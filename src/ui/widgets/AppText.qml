import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Screen readers read it where it stands by itself. In a button, or whatever else has a name, it is
// a part of that.
HeardText {
    property bool soft: false

    color: soft ? Theme.textSoft : Theme.text
    font.pixelSize: Theme.bodySize
    // Aligned with the layout, not with the script of the text.
    horizontalAlignment: Text.AlignLeft
    verticalAlignment: Text.AlignVCenter
    wrapMode: Text.Wrap
    textFormat: Text.PlainText
}
