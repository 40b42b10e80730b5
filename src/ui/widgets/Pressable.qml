import QtQuick
import Palvora.Theme
import Palvora.Widgets

// What everything that can be pressed has in common: Space and Enter press it; the hand cursor; a
// ring while the keyboard is on it.
HeardButton {
    id: control

    // Whether each of several quick clicks counts. The second half of a double click is no second
    // press of what opens something.
    property bool rapid: false
    // A row that only shows something is none to press.
    property bool interactive: true
    property real radius: Theme.radius
    // How far the ring stands off.
    property real ringGap: 3
    // What it opened stands where its explanation would.
    property bool menuOpen: false
    // Whoever pressed it knows what it is.
    property bool wasPressed: false
    readonly property bool explained: visible && ((hovered && pointedAt) || visualFocus) && !wasPressed && !menuOpen && Window.window !== null

    hoverEnabled: interactive
    // In a meeting a click leaves the keyboard where it is: whoever writes writes on, and the next Enter
    // does not admit, record or unmute once more.
    focusPolicy: !interactive ? Qt.NoFocus : Theme.ofMeeting ? Qt.TabFocus : Qt.StrongFocus
    Accessible.name: text

    onPressed: wasPressed = true
    onClicked: wasPressed = true
    onHoveredChanged: if (!hovered) wasPressed = false
    onVisualFocusChanged: if (!visualFocus) wasPressed = false
    onDoubleClicked: if (rapid) clicked()
    Keys.onPressed: event => {
        // What it leads to must not lie below the explanation.
        if (event.key === Qt.Key_Escape)
            wasPressed = true;
        event.accepted = event.key === Qt.Key_Return || event.key === Qt.Key_Enter;
        if (event.accepted)
            clicked();
    }

    HandCursor { shown: control.enabled && control.interactive }
    FocusRing {
        control: control
        radius: control.radius + control.ringGap
        anchors.margins: -control.ringGap
    }
}
