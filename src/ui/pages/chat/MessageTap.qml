import QtQuick
import Palvora.Widgets

// For fingers, which do not point at a message before they press. One that stops the list presses
// nothing.
MouseArea {
    id: area

    // The row it stands in.
    required property Item message

    signal tapped()

    anchors.fill: parent
    enabled: LastInput.finger
    onPressed: press => press.accepted = !message.ListView.view.moving
    onClicked: tapping.call()

    // A menu that opens before everything has heard of the release stays when one presses beside it.
    Later {
        id: tapping
        onDue: area.tapped()
    }
}
