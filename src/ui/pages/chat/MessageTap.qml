import QtQuick
import Palvora.Widgets

// For fingers, which do not point at a message before they press.
MouseArea {
    id: area

    signal tapped()

    anchors.fill: parent
    enabled: LastInput.finger
    onClicked: tapping.call()

    // A menu that opens before everything has heard of the release stays when one presses beside it.
    Later {
        id: tapping
        onDue: area.tapped()
    }
}
