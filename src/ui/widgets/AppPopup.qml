import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// What opens over the pages: takes all keys while it is open and closes with its page.
PlainPopup {
    id: control

    // The keys of a popup on its way out are the page's again.
    property bool holdsKeys: false
    // The second half of a double click is not a press beside the popup that the first half opened.
    property bool settled: false
    property bool dismissible: true
    // Something would be lost: whoever shows the popup closes it, not a press beside it.
    property bool unsaved: false
    // Comes by itself: takes no press at first, and none of its buttons has the keyboard. A press beside
    // it does not close it: it may have been meant for another program.
    property bool unasked: false
    readonly property bool fresh: unasked && contentItem !== null && contentItem.Unasked.fresh
    // Whether it lives as long as the page, not as long as the program.
    property bool ofPage: true
    // Shows a part of the page over the rest: keys mean in it what they mean there.
    property bool showsPage: false
    // Stands beside something, which moves when the window changes its size: it closes then.
    property bool anchored: false

    // There is something to press in it that no message may cover.
    property bool asks: anchored

    // On its way out: whoever has closed it presses what lies below already.
    property bool fading: false

    parent: T.Overlay.overlay
    modal: !fading
    focus: true
    closePolicy: !dismissible || unsaved || fresh ? T.Popup.NoAutoClose
               : settled && !unasked ? T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside : T.Popup.CloseOnEscape

    onAboutToShow: {
        holdsKeys = true;
        fading = false;
        settling.restart();
        if (unasked) {
            contentItem.Unasked.begin();
            Modals.cameUnasked();
        }
    }
    onAboutToHide: {
        holdsKeys = false;
        settled = false;
        settling.stop();
        leavingPage.call();
    }
    onClosed: fading = false

    // Later: the press that has closed it is none on what lies below.
    readonly property Later leavingPage: Later {
        onDue: control.fading = control.visible && !control.holdsKeys
    }

    readonly property Timer settling: Timer {
        interval: Application.styleHints.mouseDoubleClickInterval
        onTriggered: control.settled = true
    }
    readonly property Connections leaving: Connections {
        target: Modals
        function onPageLeft() {
            if (control.ofPage)
                control.close();
        }
    }

    readonly property Connections moving: Connections {
        target: control.anchored && control.visible ? control.parent : null
        function onWidthChanged() {
            control.close();
        }
        function onHeightChanged() {
            control.close();
        }
    }

    background: PopupSurface {}
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.normal; easing.type: Easing.OutQuad }
    }
    exit: Transition {
        NumberAnimation { property: "opacity"; to: 0; duration: Theme.normal; easing.type: Easing.OutQuad }
    }
}
