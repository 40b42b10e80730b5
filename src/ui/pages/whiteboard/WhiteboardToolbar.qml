import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Theme

// The tools beside the board (vertical) or below it. Its place gives it the room there is; in the
// other direction it is as large as its tools.
Item {
    id: toolbar

    required property string meetingId
    property bool vertical: true

    // What the full bar needs, with its host tools, and what it needs without what "More" has.
    readonly property real fullLength: 6 * 40 + 316 + (board.leads ? 184 : 0)
    readonly property real compactLength: 6 * 40 + 244
    // Where even that has no room, the few tools of a narrow window leave "More" in sight.
    readonly property bool isTight: vertical && height - bar.pillRoom < compactLength

    Theme.ofMeeting: true
    implicitWidth: Math.max(bar.implicitWidth, pill.visible ? pill.implicitWidth : 0)
    implicitHeight: bar.implicitHeight + (pill.visible ? pill.implicitHeight + 8 : 0)

    WhiteboardToolbarModel {
        id: board
        meetingId: toolbar.meetingId
    }
    Shortcut {
        sequences: [StandardKey.Undo]
        enabled: toolbar.visible && board.canUndo
        onActivated: board.undo()
    }

    Loader {
        id: bar

        readonly property real pillRoom: pill.visible ? pill.height + 8 : 0

        width: Math.min(implicitWidth, toolbar.width)
        height: Math.min(implicitHeight, toolbar.height - pillRoom)
        x: Math.round((toolbar.width - width) / 2)
        y: Math.round((toolbar.height - height - pillRoom) / 2) + (toolbar.vertical ? 0 : pillRoom)
        sourceComponent: toolbar.Theme.wide && !toolbar.isTight ? wideTools : narrowTools
    }
    ReadOnlyPill {
        id: pill
        narrow: toolbar.vertical
        visible: !board.canDraw
        width: implicitWidth
        height: implicitHeight
        x: Math.round((toolbar.width - width) / 2)
        y: toolbar.vertical ? bar.y + bar.height + 8 : bar.y - height - 8
    }

    Component {
        id: wideTools
        WideTools {
            tools: board
            vertical: toolbar.vertical
            compact: toolbar.vertical && toolbar.height < toolbar.fullLength
            onMoreWanted: more.open()
        }
    }
    Component {
        id: narrowTools
        NarrowTools {
            tools: board
            vertical: toolbar.vertical
            onMoreWanted: more.open()
            onStyleWanted: style.open()
        }
    }
    MoreSheet {
        id: more
        tools: board
    }
    StyleSheet {
        id: style
        tools: board
    }
}
