import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A round picture of a person, or the initials while there is none. Screen readers have the name
// beside it.
Item {
    id: avatar

    required property real radius
    property string initials
    property string pictureUrl
    // An encoded picture that is not uploaded yet; it goes before everything else.
    property var imageBytes
    property color backgroundColor: AppColors.primaryLight
    property color foregroundColor: Theme.colorInk
    property color borderColor: "transparent"

    readonly property real ring: borderColor.a > 0 ? 2 : 0

    Accessible.ignored: true
    implicitWidth: 2 * (radius + ring)
    implicitHeight: implicitWidth

    Rectangle {
        anchors.centerIn: parent
        width: 2 * avatar.radius
        height: width
        radius: avatar.radius
        color: avatar.backgroundColor
        visible: picture.status !== Image.Ready

        AppText {
            anchors.centerIn: parent
            text: avatar.initials.trim() || "?"
            color: avatar.foregroundColor
            font.pixelSize: Math.max(1, Math.round(0.7 * avatar.radius))
            font.weight: Font.DemiBold
        }
    }
    Image {
        id: picture
        anchors.centerIn: parent
        width: 2 * avatar.radius
        height: width
        sourceSize: Qt.size(width, height)
        asynchronous: true
        source: Avatars.source(avatar.pictureUrl, avatar.imageBytes, Avatars.renewals)
    }
    Rectangle {
        anchors.fill: parent
        radius: width / 2
        color: "transparent"
        border.width: avatar.ring
        border.color: avatar.borderColor
        visible: avatar.ring > 0
    }
}
