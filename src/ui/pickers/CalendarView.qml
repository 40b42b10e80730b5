import QtQuick
import QtQuick.Templates as T
import Palvora.Pickers
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// One month of days to press. With the keyboard: arrows move by day and week, Page Up and Page Down
// by month, with Shift by year; Space or Enter chooses.
Column {
    id: calendar

    required property CalendarMonth days
    // Has the keyboard's day.
    property alias grid: grid

    // Whole pixels, so that the band of a range has no seams.
    readonly property real cellWidth: Math.floor(width / 14) * 2

    width: 280

    Item {
        width: calendar.width
        height: 32
        AppText {
            anchors.verticalCenter: parent.verticalCenter
            anchors.left: parent.left
            text: calendar.days.monthText
            font.pixelSize: Theme.smallSize
            font.weight: Font.DemiBold
        }
        Row {
            anchors.right: parent.right
            AppIconButton {
                padding: Theme.spaceSign
                rapid: true
                iconName: "caret-left"
                text: Texts.dateRange_previousMonth
                enabled: calendar.days.canGoBack
                onClicked: calendar.days.moveMonth(-1)
            }
            AppIconButton {
                padding: Theme.spaceSign
                rapid: true
                iconName: "caret-right"
                text: Texts.dateRange_nextMonth
                enabled: calendar.days.canGoForward
                onClicked: calendar.days.moveMonth(1)
            }
        }
    }
    Item { width: 1; height: 8 }
    Row {
        leftPadding: (calendar.width - 7 * calendar.cellWidth) / 2
        rightPadding: leftPadding
        Repeater {
            model: calendar.days.weekdays
            AppText {
                required property string modelData
                width: calendar.cellWidth
                text: modelData
                soft: true
                font.pixelSize: Theme.tinySize
                font.weight: Font.Medium
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
    Item { width: 1; height: 4 }

    T.Control {
        id: grid

        readonly property var cells: calendar.days.cells
        readonly property int cursor: cells.findIndex(cell => cell.cursor)

        width: calendar.width
        horizontalPadding: (calendar.width - 7 * calendar.cellWidth) / 2
        // Of six weeks, which few months have: the arrows stay below the pointer.
        height: 6 * 36
        focusPolicy: Qt.StrongFocus
        readonly property int spokenRole: Accessible.List
        Accessible.name: calendar.days.monthText
        HeardRow {
            row: grid.activeFocus ? squares.itemAt(grid.cursor) : null
            text: grid.cells[grid.cursor]?.name ?? ""
        }

        Keys.onPressed: event => {
            const forward = mirrored ? -1 : 1;
            const months = event.modifiers & Qt.ShiftModifier ? 12 : 1;
            const moves = {
                [Qt.Key_Left]: [-forward, 0], [Qt.Key_Right]: [forward, 0], [Qt.Key_Up]: [-7, 0],
                [Qt.Key_Down]: [7, 0], [Qt.Key_PageUp]: [0, -months], [Qt.Key_PageDown]: [0, months]
            };
            const move = moves[event.key];
            if (move)
                calendar.days.moveCursor(...move);
            else if ([Qt.Key_Space, Qt.Key_Return, Qt.Key_Enter].includes(event.key))
                calendar.days.tapCursor();
            else
                return;
            event.accepted = true;
        }

        contentItem: Grid {
            columns: 7
            Repeater {
                id: squares
                model: 42
                Item {
                    id: cell

                    required property int index
                    readonly property var info: grid.cells[index]
                    readonly property bool isDay: info !== undefined && info.day > 0
                    readonly property color band: Qt.alpha(Theme.primary, 0.12)

                    width: calendar.cellWidth
                    height: 36
                    visible: info !== undefined
                    enabled: isDay && info.enabled
                    Accessible.role: Accessible.ListItem
                    Accessible.ignored: !isDay
                    Accessible.name: isDay ? info.name : ""
                    Accessible.description: isDay && info.today ? Texts.chat_today : ""
                    Accessible.selectable: true
                    Accessible.selected: isDay && info.selected
                    Accessible.onPressAction: calendar.days.tapDay(info.day)

                    Rectangle {
                        anchors.left: parent.left
                        y: 2
                        width: parent.width / 2
                        height: 32
                        color: cell.band
                        visible: cell.isDay && cell.info.bandBefore
                    }
                    Rectangle {
                        anchors.right: parent.right
                        y: 2
                        width: parent.width / 2
                        height: 32
                        color: cell.band
                        visible: cell.isDay && cell.info.bandAfter
                    }
                    Rectangle {
                        anchors.centerIn: parent
                        width: 32
                        height: 32
                        radius: 16
                        visible: cell.isDay
                        color: !cell.isDay ? "transparent" : cell.info.selected ? Theme.primary
                             : pointer.hovered && cell.info.enabled ? Theme.hover : "transparent"
                        border.width: cell.isDay && cell.info.today && !cell.info.selected ? 1 : 0
                        border.color: Theme.primary

                        AppText {
                            anchors.centerIn: parent
                            text: cell.isDay ? cell.info.text : ""
                            color: !cell.isDay || !cell.info.enabled ? Theme.borderStrong
                                 : cell.info.selected ? Theme.primaryInk : Theme.text
                            font.pixelSize: Theme.smallSize
                            font.weight: cell.isDay && cell.info.selected ? Font.DemiBold : Font.Medium
                        }
                        Rectangle {
                            anchors.fill: parent
                            anchors.margins: -Theme.spaceXxs
                            radius: width / 2
                            color: "transparent"
                            border.width: 2
                            border.color: Theme.primary
                            visible: grid.visualFocus && cell.isDay && cell.info.cursor
                        }
                    }
                    HoverHandler {
                        id: pointer
                        cursorShape: cell.isDay && cell.info.enabled ? Qt.PointingHandCursor : Qt.ArrowCursor
                    }
                    TapHandler {
                        onTapped: calendar.days.tapDay(cell.info.day)
                    }
                }
            }
        }
    }
}
