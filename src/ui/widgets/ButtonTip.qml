import QtQuick
import Palvora.Widgets

// Says what a button without words does, as long as that is a question.
Loader {
    id: tip

    required property Pressable control

    anchors.fill: parent
    active: control.explained && control.text !== ""
    sourceComponent: Item {
        AppToolTip {
            text: tip.control.text
            visible: tip.control.explained
        }
    }
}
