import QtQuick
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// One month to choose a start and an end day on.
Column {
    id: calendar

    required property DateRangeModel days

    leftPadding: Theme.spaceL
    rightPadding: Theme.spaceL
    topPadding: Theme.spaceM
    bottomPadding: Theme.spaceL
    readonly property real inner: width - leftPadding - rightPadding

    Row {
        spacing: Theme.spaceS
        Repeater {
            model: [Texts.dateRange_startDate, Texts.dateRange_endDate]
            Row {
                id: field

                required property int index
                required property string modelData

                spacing: Theme.spaceS
                AppText {
                    anchors.verticalCenter: parent.verticalCenter
                    text: "–"
                    soft: true
                    visible: field.index === 1
                }
                Rectangle {
                    width: (calendar.inner - 24) / 2
                    height: 46
                    radius: Theme.radius
                    color: "transparent"
                    border.color: Theme.border
                    Column {
                        anchors.verticalCenter: parent.verticalCenter
                        x: 12
                        width: parent.width - 24
                        spacing: Theme.spaceXxs
                        AppText {
                            width: parent.width
                            text: field.modelData
                            soft: true
                            font.pixelSize: 10
                            elide: Text.ElideRight
                            wrapMode: Text.NoWrap
                        }
                        AppText {
                            width: parent.width
                            text: field.index === 0 ? calendar.days.startText : calendar.days.endText
                            font.pixelSize: Theme.smallSize
                            font.weight: Font.Medium
                        }
                    }
                }
            }
        }
    }
    Item { width: 1; height: 12 }
    CalendarView {
        width: calendar.inner
        days: calendar.days
    }
}
