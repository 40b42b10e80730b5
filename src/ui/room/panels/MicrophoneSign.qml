import QtQuick
import Palvora.RoomKit

// Somebody's microphone; it fills and empties while he speaks.
Item {
    id: sign

    required property bool on
    required property bool speaking
    property real level: 0

    readonly property bool moves: on && speaking && visible

    RoomMediaIcon {
        anchors.centerIn: parent
        icon: sign.on ? "assets/icons/room/mic_on.svg" : "assets/icons/room/mute.svg"
        visible: !sign.moves
    }
    Loader {
        anchors.centerIn: parent
        active: sign.moves
        sourceComponent: RoomIcon {
            icon: "assets/icons/room/speaking_mic/level_" + (1 + Math.round(sign.level * 4)) + ".svg"
        }
    }
    SequentialAnimation {
        running: sign.moves
        loops: Animation.Infinite
        onStopped: sign.level = 0

        NumberAnimation { target: sign; property: "level"; from: 0; to: 1; duration: 600 }
        NumberAnimation { target: sign; property: "level"; from: 1; to: 0; duration: 600 }
    }
}
