import QtQuick
import Palvora.Theme
import Palvora.Widgets

// An emoji that its sender's tile shows for a while; each new one pops up anew.
Rectangle {
    id: badge

    required property string reactionId
    required property string emoji

    implicitWidth: 34
    implicitHeight: 34
    radius: 17
    color: Theme.pictureDim
    border.width: 1
    border.color: Theme.colorLine
    onReactionIdChanged: pop.restart()

    EmojiText {
        anchors.centerIn: parent
        text: badge.emoji
        size: Theme.titleSize
    }
    NumberAnimation {
        id: pop
        running: true
        target: badge
        property: "scale"
        from: 0
        to: 1
        duration: 320
        easing.type: Easing.OutBack
    }
}
