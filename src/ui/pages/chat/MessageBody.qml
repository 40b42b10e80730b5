import QtQuick
import Palvora.Pages.Chat
import Palvora.Theme

// The words of a message, to select and copy.
TextEdit {
    id: body

    required property real maximumWidth

    width: Math.min(Math.ceil(implicitWidth), maximumWidth)
    readOnly: true
    selectByMouse: true
    activeFocusOnPress: true
    textFormat: TextEdit.RichText
    wrapMode: TextEdit.Wrap
    tabStopDistance: 2 * Theme.bodySize
    font.pixelSize: Theme.bodySize
    selectionColor: Qt.alpha(body.color, 0.3)
    selectedTextColor: body.color
    Accessible.ignored: true
    onLinkActivated: link => MessageText.openLink(link)
    onActiveFocusChanged: if (!activeFocus) deselect()

    HoverHandler {
        cursorShape: body.hoveredLink !== "" ? Qt.PointingHandCursor : Qt.IBeamCursor
    }
}
