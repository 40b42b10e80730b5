import QtQuick
import Palvora.Theme
import Palvora.Widgets

// The tile of somebody without a camera picture. One person always has the same colour.
Rectangle {
    id: face

    required property string name
    required property string identity
    required property string pictureUrl
    required property bool isPhone

    // How much of the lower edge the name takes.
    property real covered: 0

    readonly property real free: height - covered
    readonly property real diameter: Math.min(130, Math.max(40, 0.42 * Math.min(width, height)), Math.max(24, free - 8))
    // In the middle, or higher where the name would lie over it.
    readonly property real high: Math.max(4, Math.min((height - diameter) / 2, free - 4 - diameter))

    radius: Theme.radiusCard
    color: AppColors.cameraOffColor(identity)
    // Tells it from a tile of the same colour behind it.
    border.width: 1
    border.color: Theme.colorLine

    UserAvatar {
        anchors.horizontalCenter: parent.horizontalCenter
        y: face.high
        visible: !face.isPhone
        radius: face.diameter / 2
        initials: Array.from(face.name.trim())[0]?.toLocaleUpperCase() ?? "?"
        pictureUrl: face.pictureUrl
        backgroundColor: Theme.colorDisc
    }
    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        y: face.high
        visible: face.isPhone
        width: face.diameter
        height: width
        radius: width / 2
        color: Theme.colorDisc
        Icon {
            anchors.centerIn: parent
            name: "phone-call"
            size: Math.round(0.45 * face.diameter)
            color: Theme.colorInk
        }
    }
}
