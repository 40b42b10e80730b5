import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What each plan has, line by line. Where there is no room for a column of names they stand above
// their lines.
Rectangle {
    id: table

    required property var plans
    required property var lines

    readonly property real margin: Theme.spaceL
    readonly property bool narrow: width < 180 + 130 * plans.length
    readonly property real names: narrow ? 0 : 0.34 * (width - 2 * margin)
    readonly property real share: (width - 2 * margin - names) / Math.max(1, plans.length)

    implicitHeight: rows.height
    radius: Theme.radiusCard
    color: Theme.surface
    border.width: 1
    border.color: Theme.border

    component Words: AppText {
        width: table.share
        horizontalAlignment: Text.AlignHCenter
    }

    Column {
        id: rows
        width: parent.width
        bottomPadding: Theme.spaceXs

        Row {
            x: table.margin
            height: 48

            AppText {
                width: table.names
                height: parent.height
                visible: !table.narrow
                text: Texts.plan_featuresHeader
                soft: true
                font.weight: Font.DemiBold
            }
            Repeater {
                model: table.plans
                Words {
                    required property var modelData
                    height: parent.height
                    text: modelData.name
                    font.weight: Font.DemiBold
                    wrapMode: Text.NoWrap
                    elide: Text.ElideRight
                }
            }
        }
        Repeater {
            model: table.lines

            Column {
                id: line

                required property var modelData
                required property int index

                width: parent.width

                Rectangle {
                    x: 1
                    width: parent.width - 2
                    height: 36
                    color: Theme.field
                    visible: line.modelData.heading !== ""
                    AppText {
                        x: table.margin - 1
                        width: parent.width - 2 * x
                        height: parent.height
                        text: line.modelData.heading
                        font.pixelSize: Theme.smallSize
                        font.weight: Font.DemiBold
                        Accessible.role: Accessible.Heading
                        Accessible.name: text
                    }
                }
                AppText {
                    x: table.margin
                    width: parent.width - 2 * x
                    topPadding: Theme.spaceM
                    visible: table.narrow
                    text: line.modelData.label
                    soft: true
                    font.pixelSize: Theme.smallSize
                }
                Row {
                    x: table.margin
                    height: table.narrow ? 36 : 44

                    AppText {
                        width: table.names
                        height: parent.height
                        visible: !table.narrow
                        text: line.modelData.label
                    }
                    Repeater {
                        model: line.modelData.cells

                        Item {
                            id: cell

                            required property var modelData
                            readonly property bool written: typeof modelData === "string"

                            width: table.share
                            height: parent.height
                            Accessible.role: Accessible.StaticText
                            Accessible.name: written ? modelData : modelData ? Texts.report_yes : Texts.report_no

                            Words {
                                height: parent.height
                                text: cell.written ? cell.modelData : ""
                                Accessible.ignored: true
                            }
                            Icon {
                                anchors.centerIn: parent
                                visible: !cell.written
                                name: cell.modelData ? "check" : "minus"
                                size: 18
                                color: cell.modelData ? Theme.success : Theme.textHint
                            }
                        }
                    }
                }
                AppDivider {
                    x: table.margin
                    width: parent.width - 2 * x
                    visible: line.index < table.lines.length - 1
                }
            }
        }
    }
}
