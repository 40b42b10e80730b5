import QtQuick
import Palvora.Navigation
import Palvora.Pages.Joining
import Palvora.Pages.Shell
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Everything inside the window: the open pages, and above them what concerns the whole program.
FocusScope {
    id: frame

    focus: true
    // From a page that has just opened Tab leads into it; Qt would begin at the top of the window.
    Keys.onTabPressed: Window.activeFocusItem.nextItemInFocusChain(true).forceActiveFocus(Qt.TabFocusReason)
    Keys.onBacktabPressed: Window.activeFocusItem.nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)
    onWidthChanged: if (width > 0) model.windowResized(width)

    AppFrameModel {
        id: model
    }

    Binding {
        target: frame.Window.window
        property: "title"
        value: Texts.appTitle(model.appName)
    }
    // The window is painted anyway; a picture of this size would cost with every frame.
    Binding {
        target: frame.Window.window
        property: "color"
        value: stack.page?.backdrop ?? Theme.page
    }
    // On the window, because dialogs and menus are not below this item.
    Binding {
        target: frame.Window.window
        property: "LayoutMirroring.enabled"
        value: Texts.rightToLeft
    }
    Binding {
        target: frame.Window.window
        property: "LayoutMirroring.childrenInherit"
        value: true
    }

    Connections {
        target: frame.Window.window
        function onClosing(event) {
            event.accepted = model.mayClose(frame.Window.window);
        }
    }
    Connections {
        target: Navigator
        function onPageLeft() {
            Modals.leavePage();
        }
    }

    PageStack {
        id: stack
        anchors.fill: parent
        focus: true
    }
    AppOverlay {
        page: stack.page
        pages: frame
    }
    // They may ask for a dialog at once, so the overlay has to be ready.
    Loader {
        id: gates
        active: false
        sourceComponent: Item {
            SessionRevokedGate {}
            AppUpdateGate {}
            IncomingRingOverlay {}
        }
    }
    Component.onCompleted: gates.active = true
}
