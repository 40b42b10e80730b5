import QtQuick
import QtQuick.Templates as T
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Chooses a range of days by preset or on a calendar. applied() hands over a range without a start
// for "all time"; a picker that is closed otherwise hands over nothing.
AppPopup {
    id: control

    property list<int> presets: [AppDatePreset.Today, AppDatePreset.Yesterday, AppDatePreset.Last7,
        AppDatePreset.Last30, AppDatePreset.ThisMonth, AppDatePreset.LastMonth, AppDatePreset.AllTime]
    property date firstDate
    property date lastDate
    property rect anchor

    signal applied(dateRange range)

    function openAt(item: Item, initial: var) {
        anchor = item ? item.mapToItem(null, 0, 0, item.width, item.height) : Qt.rect(0, 0, 0, 0);
        days.start(initial);
        open();
    }
    readonly property alias model: days

    readonly property bool wide: Theme.wide
    readonly property rect place: wide ? anchor : Qt.rect(0, 0, 0, 0)
    readonly property size window: parent ? Qt.size(parent.width, parent.height) : Qt.size(0, 0)
    readonly property point corner: Placement.dialogPosition(place, window, Qt.size(width, height))

    width: wide ? 620 : Math.max(280, Math.min(window.width - 32, 380))
    height: Math.min(frame.implicitHeight, Placement.dialogLimit(place, window))
    x: Math.round(corner.x)
    y: Math.round(corner.y)

    dim: false

    DateRangeModel {
        id: days
        function start(initial: var) {
            if (initial)
                begin(initial, control.firstDate, control.lastDate);
            else
                begin(control.firstDate, control.lastDate);
        }
    }

    background: PopupSurface {
        radius: Theme.radiusDialog
    }

    contentItem: Item {
        id: frame

        implicitHeight: header.height + footer.height + strip.height
                        + Math.max(calendar.implicitHeight, control.wide ? rail.implicitHeight : 0)
        Accessible.role: Accessible.Dialog
        Accessible.name: Texts.dateRange_title

        Item {
            id: header
            width: parent.width
            height: 56
            AppText {
                anchors.left: parent.left
                anchors.leftMargin: Theme.spaceLl
                anchors.verticalCenter: parent.verticalCenter
                text: Texts.dateRange_title
                font.pixelSize: Theme.labelSize
                font.weight: Font.DemiBold
            }
            AppIconButton {
                anchors.right: parent.right
                anchors.rightMargin: Theme.spaceM
                anchors.verticalCenter: parent.verticalCenter
                iconName: "x"
                text: Texts.commonClose
                onClicked: control.close()
            }
            AppDivider { anchors.bottom: parent.bottom; width: parent.width }
        }

        Flickable {
            id: strip
            anchors.top: header.bottom
            width: parent.width
            height: control.wide ? 0 : 58
            visible: !control.wide
            contentWidth: chips.width + 32
            boundsBehavior: Flickable.StopAtBounds
            clip: true
            // It begins where one begins to read.
            readonly property real start: Texts.rightToLeft ? Math.max(0, contentWidth - width) : 0
            onStartChanged: contentX = start
            T.ScrollBar.horizontal: AppScrollBar { policy: T.ScrollBar.AlwaysOn }

            Row {
                id: chips
                x: 16
                y: 10
                spacing: Theme.spaceS
                Repeater {
                    model: control.presets
                    AppChip {
                        required property int modelData
                        text: Texts.language && days.presetLabel(modelData)
                        chosen: days.preset === modelData
                        onClicked: days.applyPreset(modelData)
                    }
                }
            }
        }

        Flickable {
            anchors.top: strip.bottom
            anchors.bottom: footer.top
            width: parent.width
            contentHeight: Math.max(calendar.implicitHeight, control.wide ? rail.implicitHeight : 0)
            boundsBehavior: Flickable.StopAtBounds
            clip: contentHeight > height
            T.ScrollBar.vertical: AppScrollBar {}

            Column {
                id: rail
                anchors.left: parent.left
                width: 168
                topPadding: Theme.spaceS
                bottomPadding: Theme.spaceS
                visible: control.wide

                Repeater {
                    model: [-1, ...control.presets]
                    Pressable {
                        id: row

                        required property int modelData
                        readonly property bool custom: modelData === -1
                        readonly property bool chosen: days.preset === modelData

                        width: 168
                        height: 42
                        text: custom ? Texts.dateRange_custom : Texts.language && days.presetLabel(modelData)
                        interactive: !custom
                        radius: Theme.radiusS
                        ringGap: -1
                        Accessible.role: Accessible.RadioButton
                        Accessible.checked: chosen
                        onClicked: if (!custom) days.applyPreset(modelData)

                        contentItem: AppText {
                            leftPadding: Theme.spaceLl
                            rightPadding: Theme.spaceLl
                            text: row.text
                            color: row.chosen ? Theme.primary : Theme.text
                            font.pixelSize: Theme.smallSize
                            font.weight: Font.Medium
                            wrapMode: Text.NoWrap
                            elide: Text.ElideRight
                        }
                        background: Rectangle {
                            color: row.chosen ? Theme.selected : row.hovered ? Theme.hover : "transparent"
                        }
                    }
                }
            }
            Rectangle {
                anchors.left: rail.right
                width: 1
                height: parent.height
                color: Theme.border
                visible: control.wide
            }
            DateRangeCalendar {
                id: calendar
                anchors.right: parent.right
                width: parent.width - (control.wide ? 169 : 0)
                days: control.model
            }
        }

        Item {
            id: footer
            anchors.bottom: parent.bottom
            width: parent.width
            height: 64
            AppDivider { width: parent.width }
            Row {
                anchors.right: parent.right
                anchors.rightMargin: Theme.spaceL
                anchors.verticalCenter: parent.verticalCenter
                spacing: Theme.spaceS
                AppButton {
                    kind: AppButton.Text
                    text: Texts.commonCancel
                    onClicked: control.close()
                }
                AppButton {
                    compact: true
                    text: Texts.dateRange_apply
                    enabled: days.canApply
                    onClicked: {
                        const range = days.range();
                        control.close();
                        control.applied(range);
                    }
                }
            }
        }
    }
}
