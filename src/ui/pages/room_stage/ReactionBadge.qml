import QtQuick

// An emoji that its sender's tile shows for a while; each new one pops up anew.
Rectangle {
    id: badge

    required property string reactionId
    required property string emoji

    implicitWidth: 34
    implicitHeight: 34
    radius: 17
    color: "#73000000"
    border.width: 1
    border.color: "#1FFFFFFF"
    onReactionIdChanged: pop.restart()

    Text {
        anchors.centerIn: parent
        text: badge.emoji
        font.pixelSize: 18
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
