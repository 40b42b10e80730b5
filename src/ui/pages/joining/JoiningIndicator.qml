import QtQuick
import Palvora.RoomKit
import Palvora.Theme
import Palvora.Widgets

// Shown while a meeting is being joined: the logo breathes amid rings that spread.
Item {
    id: indicator

    property string title
    property string subtitle

    // Whoever wants no movement sees the same picture at rest.
    readonly property bool moving: visible && !Motion.unwanted
    property real time: 0.35
    onMovingChanged: if (!moving) time = 0.35

    Theme.ofMeeting: true
    Accessible.role: Accessible.StaticText
    Accessible.name: title + "\n" + subtitle
    Spoken.news: title + "\n" + subtitle

    NumberAnimation on time {
        running: indicator.moving
        from: 0
        to: 1
        duration: 2400
        loops: Animation.Infinite
    }

    Column {
        anchors.centerIn: parent
        width: parent.width - 64

        Item {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 176
            height: 176

            Repeater {
                model: 3
                Rectangle {
                    required property int index
                    readonly property real phase: (index / 3 + indicator.time) % 1
                    // Fast at first, then slower.
                    readonly property real spread: 1 - Math.pow(1 - phase, 1.67)

                    anchors.centerIn: parent
                    width: 2 * (44 + spread * 44)
                    height: width
                    radius: width / 2
                    color: "transparent"
                    border.width: 2
                    border.color: Theme.primary
                    opacity: (1 - phase) * 0.3
                }
            }
            Picture {
                anchors.centerIn: parent
                asset: "assets/brand/logomark.svg"
                width: 64
                scale: indicator.moving ? 1 + 0.04 * Math.sin(2 * Math.PI * indicator.time) : 1
            }
        }
        Item { width: 1; height: 20 }
        Row {
            anchors.horizontalCenter: parent.horizontalCenter

            AppText {
                // The dots that follow are drawn one by one.
                text: indicator.title.replace(/[.…\s]+$/, "")
                font.pixelSize: Theme.titleSize
                font.weight: Font.DemiBold
                wrapMode: Text.NoWrap
                Accessible.ignored: true
            }
            Repeater {
                model: indicator.title !== "" ? 3 : 0
                AppText {
                    required property int index
                    text: "."
                    font.pixelSize: Theme.titleSize
                    font.weight: Font.Bold
                    opacity: indicator.moving ? 0.625 + 0.375 * Math.sin(2 * Math.PI * indicator.time - index * Math.PI / 3) : 1
                    Accessible.ignored: true
                }
            }
        }
        Item { width: 1; height: 8 }
        AppText {
            width: parent.width
            text: indicator.subtitle
            color: Theme.colorInk
            opacity: 0.54
            horizontalAlignment: Text.AlignHCenter
            Accessible.ignored: true
        }
    }
}
