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
    Accessible.role: Accessible.ButtonMenu
    onClicked: {
        loader.active = true;
        loader.item.openAt(button);
    }

    Loader {
        id: loader
        active: false
        sourceComponent: AnchoredPopup {
            id: popup
            colors: Theme.dark
            contentItem: Loader {
                sourceComponent: button.choices
                onLoaded: item.forceActiveFocus()
            }
            background: Rectangle {
                radius: Theme.radiusCard
                color: "#1C1C1C"
                border.width: 1
                border.color: "#24FFFFFF"
                Shadow {
                    radius: parent.radius
                    spread: 12
                    color: "#66000000"
                }
            }
        }
    }
}
