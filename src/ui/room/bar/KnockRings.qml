import QtQuick
import Palvora.RoomKit
import Palvora.Theme

// Rings that go out from a button while somebody waits at the door; one that stands where nothing
// should move.
Item {
    id: rings

    required property bool knocking

    Repeater {
        model: !rings.knocking ? 0 : Motion.unwanted ? 1 : 2

        Rectangle {
            id: ring

            required property int index
            property real phase: Motion.unwanted ? 0.55 : 0

            anchors.centerIn: parent
            width: rings.width * (0.55 + 0.45 * phase)
            height: width
            radius: width / 2
            color: "transparent"
            border.width: 2
            border.color: Theme.attention
            opacity: 0.55 * (1 - phase)

            SequentialAnimation {
                running: !Motion.unwanted
                PauseAnimation { duration: ring.index * 800 }
                NumberAnimation {
                    target: ring
                    property: "phase"
                    from: 0
                    to: 1
                    duration: 1600
                    loops: Animation.Infinite
                }
            }
        }
    }
}
