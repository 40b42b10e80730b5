import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Where several lines are written. Tab leaves it, and it begins at the side of the language.
T.TextArea {
    id: box

    // The hint is cut where it has no room, not wrapped.
    property bool oneLineHint: false
    // Enter sends what is written, and begins a line with Shift only.
    property bool sends: false
    // An empty line is turned round by a keyboard for the other direction.
    readonly property bool turned: length === 0 && preeditText === "" && Qt.inputMethod.inputDirection === Qt.RightToLeft

    focus: true
    font.family: Theme.fontFamily
    font.pixelSize: Theme.bodySize
    color: Theme.text
    selectionColor: Theme.primary
    selectedTextColor: Theme.primaryInk
    selectByMouse: !LastInput.finger
    implicitHeight: contentHeight + topPadding + bottomPadding
    wrapMode: TextEdit.Wrap
    textFormat: TextEdit.PlainText
    LayoutMirroring.enabled: false
    horizontalAlignment: Texts.rightToLeft !== turned ? TextEdit.AlignRight : TextEdit.AlignLeft
    KeyNavigation.priority: KeyNavigation.BeforeItem

    AppText {
        x: box.leftPadding
        y: box.topPadding
        width: box.width - box.leftPadding - box.rightPadding
        text: box.placeholderText
        color: Theme.textHint
        wrapMode: box.oneLineHint ? Text.NoWrap : Text.Wrap
        elide: box.oneLineHint ? Text.ElideRight : Text.ElideNone
        visible: box.length === 0 && box.preeditText === ""
        Accessible.ignored: true
    }
}
