import QtQuick
import Palvora.Widgets

// Says what a button without words does, as long as that is a question.
Loader {
    id: tip

    required property Pressable control
    property string text: control.text

    anchors.fill: parent
    active: control.explained && text !== ""
    sourceComponent: Item {
        id: place
        AppToolTip {
            text: tip.text
            // It is made before it stands in the window.
            visible: tip.control.explained && place.Window.window !== null
        }
    }
}
