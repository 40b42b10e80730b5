import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A tool that offers choices beside itself.
ToolButton {
    id: button

    // What opens; it closes with `done()`.
    required property Component choices

    function done() {
        loader.item.close();
    }

    checked: loader.item?.visible ?? false
    // Its name does not cover what it has opened.
    hoverEnabled: !checked
    Accessible.role: Accessible.ButtonMenu
    onClicked: {
        loader.active = true;
        loader.item.openAt(button);
    }

    Loader {
        id: loader
        active: false
        sourceComponent: AnchoredPopup {
            padding: Theme.spaceXs
            onOpened: if (!keys.rows(keys).some(row => row.activeFocus)) keys.step(1, Qt.PopupFocusReason)
            contentItem: MenuKeys {
                id: keys
                implicitWidth: list.implicitWidth
                implicitHeight: list.implicitHeight
                focus: true
                Loader {
                    id: list
                    sourceComponent: button.choices
                }
            }
        }
    }
}
