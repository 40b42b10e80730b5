import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Two bars for each step of time: the meetings that were created, and those that were held.
Column {
    id: chart

    required property var steps
    readonly property real barWidth: Math.max(3, Math.min(18, bars.share / 3))

    spacing: Theme.spaceM

    component Bar: Rectangle {
        property real part
        anchors.bottom: parent.bottom
        width: chart.barWidth
        height: part > 0 ? Math.max(2, part * parent.height) : 0
        radius: Math.min(3, width / 2)
    }
    component LegendEntry: Row {
        id: entry
        required property string text
        required property color color
        spacing: Theme.spaceSign
        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: 10
            height: 10
            radius: 3
            color: entry.color
        }
        AppText {
            text: entry.text
            soft: true
            font.pixelSize: Theme.smallSize
        }
    }

    Row {
        id: bars
        readonly property real share: width / Math.max(1, chart.steps.count)
        // The first and the last date are wider than their bars.
        x: Theme.spaceM
        width: parent.width - 2 * x
        height: 180

        Repeater {
            id: all
            model: chart.steps
            Item {
                id: step
                required property int index
                required property var model
                // Not every date has room.
                readonly property int labelled: Math.ceil(64 / bars.share)

                width: bars.share
                height: bars.height
                Accessible.role: Accessible.StaticText
                Accessible.name: model.date + ": " + Texts.adminLegendCreated + " " + model.created + ", " + Texts.adminLegendRan + " " + model.ran

                Row {
                    anchors.horizontalCenter: parent.horizontalCenter
                    height: parent.height - 24
                    spacing: 2
                    Bar {
                        part: step.model.createdHeight
                        color: Theme.primary
                    }
                    Bar {
                        part: step.model.ranHeight
                        color: Theme.success
                    }
                }
                AppText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    anchors.bottom: parent.bottom
                    visible: step.index % step.labelled === 0
                    text: step.model.date
                    soft: true
                    font.pixelSize: Theme.captionSize
                    wrapMode: Text.NoWrap
                    Accessible.ignored: true
                }
            }
        }
    }
    Row {
        anchors.left: parent.left
        spacing: Theme.spaceL
        LegendEntry {
            text: Texts.adminLegendCreated
            color: Theme.primary
        }
        LegendEntry {
            text: Texts.adminLegendRan
            color: Theme.success
        }
    }
}
