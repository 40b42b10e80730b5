import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Which page of several is shown. The row scrolls when it is longer than its place.
Flickable {
    id: dots

    required property int active
    required property int count

    implicitHeight: 7
    contentWidth: Math.max(width, row.width)
    contentHeight: height
    boundsBehavior: Flickable.StopAtBounds
    interactive: row.width > width
    clip: interactive
    Accessible.ignored: true

    onActiveChanged: scrolling.call()
    function bringIntoSight() {
        scroll.to = Math.max(0, Math.min(contentWidth - width, active * 13 + 9 - width / 2));
        scroll.restart();
    }

    Later {
        id: scrolling
        onDue: dots.bringIntoSight()
    }
    Row {
        id: row
        x: Math.max(0, (dots.width - width) / 2)
        anchors.verticalCenter: parent.verticalCenter

        Repeater {
            model: dots.count
            Item {
                required property int index
                readonly property bool chosen: index === dots.active

                width: dot.width + 6
                height: 7
                Rectangle {
                    id: dot
                    x: 3
                    width: parent.chosen ? 18 : 7
                    height: 7
                    radius: 4
                    color: parent.chosen ? Theme.colorInk : Theme.colorInkIdle
                    Behavior on width { NumberAnimation { duration: 200 } }
                    Behavior on color { ColorAnimation { duration: 200 } }
                }
            }
        }
    }
    NumberAnimation {
        id: scroll
        target: dots
        property: "contentX"
        duration: 220
        easing.type: Easing.OutCubic
    }
}
