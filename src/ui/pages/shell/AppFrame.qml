import QtQuick
import Palvora.Navigation
import Palvora.Pages.Shell
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Everything inside the window: the open pages, and above them what concerns the whole program.
FocusScope {
    id: frame

    focus: true
    onWidthChanged: if (width > 0) model.windowResized(width)

    AppFrameModel {
        id: model
    }

    Binding {
        target: frame.Window.window
        property: "title"
        value: Texts.appTitle(model.appName)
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

    // A dialog or menu that closes leaves the keyboard with nobody: the control before it gets it back.
    Connections {
        target: frame.Window.window
        function onActiveFocusItemChanged() {
            if (frame.Window.activeFocusItem === frame.Window.contentItem)
                Qt.callLater(() => frame.focus = true);
        }
    }

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }
    PageStack {
        anchors.fill: parent
        focus: true
    }
    AppOverlay {}
    // They may ask for a dialog at once, so the overlay has to be ready.
    Loader {
        id: gates
        active: false
        sourceComponent: Item {
            SessionRevokedGate {}
            AppUpdateGate {}
        }
    }
    Component.onCompleted: gates.active = true
}
