import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Play and pause, and where the playing is.
Item {
    id: bar

    property bool playing: false
    property bool busy: false
    property bool canSeek: true
    property real position: 0
    property real duration: 0
    property color tint: Theme.colorInk
    property color sign: Theme.shade
    property color soft: Theme.colorInkSoft

    signal toggled()
    signal sought(real to)

    implicitHeight: 40

    Pressable {
        id: button
        anchors.left: parent.left
        anchors.verticalCenter: parent.verticalCenter
        implicitWidth: 34
        implicitHeight: 34
        radius: 17
        text: bar.playing ? Texts.chat_pause : Texts.common_play
        onClicked: bar.toggled()

        contentItem: Item {
            Icon {
                anchors.centerIn: parent
                name: bar.playing ? "pause-fill" : "play-fill"
                size: 16
                color: bar.sign
                visible: !bar.busy
            }
            Spinner {
                anchors.centerIn: parent
                size: 16
                color: bar.sign
                visible: bar.busy
            }
        }
        background: Rectangle {
            radius: 17
            color: bar.tint
        }
    }
    AppSlider {
        id: slider
        anchors.left: button.right
        anchors.leftMargin: 10
        anchors.right: parent.right
        anchors.top: parent.top
        height: 22
        enabled: bar.canSeek
        to: Math.max(1, bar.duration, bar.position)
        stepSize: Math.min(1000, to / 20)
        // Each jump takes a while: it goes where he lets go, not to all that he passes.
        property bool held: false
        onPressedChanged: {
            if (pressed)
                held = true;
            letGo.running = !pressed;
        }
        Accessible.name: Durations.text(value)

        Binding on value {
            value: bar.position
            when: !slider.held
            restoreMode: Binding.RestoreNone
        }
        // A key that is held goes up and down many times.
        Timer {
            id: letGo
            interval: 100
            onTriggered: {
                bar.sought(Math.round(slider.value));
                slider.held = false;
            }
        }
    }
    AppText {
        anchors.left: slider.left
        anchors.bottom: parent.bottom
        text: Durations.text(slider.value)
        color: bar.soft
        font.pixelSize: Theme.tinySize
    }
    AppText {
        anchors.right: slider.right
        anchors.bottom: parent.bottom
        text: Durations.text(bar.duration)
        color: bar.soft
        font.pixelSize: Theme.tinySize
    }
}
