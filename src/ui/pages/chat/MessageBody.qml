import QtQuick
import Palvora.Pages.Chat
import Palvora.Theme
import Palvora.Widgets

// The words of a message, to select and copy.
TextEdit {
    id: body

    // The row it stands in.
    required property Item message
    required property real maximumWidth

    width: Math.min(Math.ceil(implicitWidth), maximumWidth)
    readOnly: true
    selectByMouse: !LastInput.finger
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

    MessageTap {
        id: finger
        cursorShape: body.hoveredLink !== "" ? Qt.PointingHandCursor : Qt.IBeamCursor
        onTapped: {
            const link = body.linkAt(finger.mouseX, finger.mouseY);
            if (link !== "")
                MessageText.openLink(link);
            else
                message.menuWanted(message.anchor);
        }
    }
}
