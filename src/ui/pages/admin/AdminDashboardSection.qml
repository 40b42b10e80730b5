import QtQuick
import Palvora.Frames
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// How much the service is used, and how it is.
FocusScope {
    id: section

    readonly property var ranges: [
        { value: "daily", text: Texts.adminRangeDaily },
        { value: "weekly", text: Texts.adminRangeWeekly },
        { value: "monthly", text: Texts.adminRangeMonthly }
    ]

    // It scrolls on to the edge of the page.
    readonly property bool scrolls: true

    focus: true

    AdminDashboardModel { id: dashboard }

    ListStates {
        anchors.fill: parent
        visible: dashboard.loading || dashboard.failed
        list: dashboard
    }
    PageScroll {
        anchors.fill: parent
        visible: !dashboard.loading && !dashboard.failed
        contentHeight: column.height + Theme.spaceXl
        clip: true

        Column {
            id: column
            width: parent.width
            spacing: Theme.spaceL

            Flow {
                id: figures
                width: parent.width
                spacing: Theme.spaceM

                Repeater {
                    model: dashboard.figures
                    StatCard {
                        required property int index
                        required property var modelData
                        // Seven: four and three, or pairs with the last one alone.
                        readonly property int beside: !Theme.wide ? (index < 6 ? 2 : 1) : index < 4 ? 4 : 3
                        width: (figures.width - (beside - 1) * figures.spacing) / beside - 0.01
                        label: modelData.label
                        value: modelData.value
                    }
                }
            }
            AppCard {
                width: parent.width
                padding: Theme.spaceL
                raised: false

                Column {
                    width: parent.width
                    spacing: Theme.spaceL

                    Item {
                        width: parent.width
                        height: range.height
                        AppText {
                            anchors.left: parent.left
                            anchors.right: range.left
                            anchors.verticalCenter: parent.verticalCenter
                            text: Texts.adminActivityTitle
                            font.pixelSize: Theme.labelSize
                            font.weight: Font.DemiBold
                            elide: Text.ElideRight
                            wrapMode: Text.NoWrap
                        }
                        FilterButton {
                            id: range
                            anchors.right: parent.right
                            text: section.ranges.find(one => one.value === dashboard.range).text
                            value: dashboard.range
                            entries: section.ranges
                            onSelected: value => dashboard.range = value
                        }
                    }
                    ActivityChart {
                        width: parent.width
                        steps: dashboard.rows
                    }
                }
            }
            Flow {
                id: cards
                readonly property real share: Theme.wide ? (width - spacing) / 2 : width
                width: parent.width
                spacing: Theme.spaceL

                FactsCard {
                    width: cards.share
                    title: Texts.adminStorageTitle
                    note: Texts.adminStorageScanNote
                    facts: dashboard.storage.concat([{ label: Texts.adminBucketTotal, value: dashboard.storageTotal }])
                }
                FactsCard {
                    width: cards.share
                    title: Texts.adminServiceHealth
                    facts: dashboard.health

                    AppBadge {
                        text: dashboard.healthText
                        tone: dashboard.healthText === "–" ? AppBadge.Neutral : dashboard.healthy ? AppBadge.Success : AppBadge.Danger
                    }
                }
            }
        }
    }
}
