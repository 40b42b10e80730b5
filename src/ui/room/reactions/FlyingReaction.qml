import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Rises through its parent, swaying, or only pops up near the bottom. It is gone before its reaction
// leaves the list.
Column {
    id: reaction

    required property string emoji
    required property string name
    required property real seed
    required property bool aboveToolbar
    required property bool rising

    property real time: 0  // from 0 to 1

    readonly property real band: Math.max(80, Math.min(260, parent.width * 0.32))
    readonly property real startX: aboveToolbar ? (parent.width - band) / 2 + seed * band
                                                : 40 + seed * Math.max(0, parent.width - 120)
    readonly property real sway: rising ? (aboveToolbar ? 12 : 24) * Math.sin(2 * Math.PI * (time + seed)) : 0
    readonly property real height0: rising ? 24 + time * Math.max(0, parent.height - 80) : 40

    function ramp(from: real, to: real): real {
        return Math.max(0, Math.min(1, (time - from) / (to - from)));
    }

    x: startX + sway
    y: parent.height - height0 - height
    spacing: Theme.spaceXs
    scale: rising ? 1 : 0.6 + 0.4 * ramp(0, 0.15)
    opacity: rising ? 1 - ramp(0.75, 1) : ramp(0, 0.15) * (1 - ramp(0.7, 1))

    NumberAnimation on time {
        from: 0
        to: 1
        duration: 5200
    }

    EmojiText {
        anchors.horizontalCenter: parent.horizontalCenter
        text: reaction.emoji
        size: 34
    }
    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        width: label.implicitWidth + 12
        height: label.implicitHeight + 4
        radius: 6
        color: Theme.pictureDim
        visible: reaction.name !== ""

        AppText {
            id: label
            anchors.centerIn: parent
            text: reaction.name
            color: Theme.colorInk
            font.pixelSize: 10
            wrapMode: Text.NoWrap
        }
    }
}
