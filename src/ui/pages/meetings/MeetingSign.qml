import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Leads everything that stands for a meeting.
Rectangle {
    width: 42
    height: 38
    radius: Theme.radius
    color: Theme.field

    Icon {
        anchors.centerIn: parent
        name: "users-three"
        color: Theme.textSoft
    }
}
