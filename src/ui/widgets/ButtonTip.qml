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

        property bool due: false

        // Not the tool tip's own delay, which may end when its page has left the window.
        Timer {
            id: wait
            running: true
            interval: 600
            onTriggered: place.due = place.Window.window !== null
        }
        // The explanation of what has the keyboard may lie over what the mouse is on its way to.
        Connections {
            target: LastInput
            function onPointerMoved(scenePlace) {
                if (tip.control.contains(tip.control.mapFromItem(null, scenePlace)))
                    return;
                wait.stop();
                place.due = false;
            }
        }
        AppToolTip {
            text: tip.text
            delay: 0
            visible: place.due
        }
    }
}
