import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Says why the tools rest.
Rectangle {
    id: pill

    property bool narrow: false

    implicitWidth: narrow ? 96 : line.implicitWidth + 24
    implicitHeight: narrow ? lock.height + words.height + 22 : 32
    radius: 16
    color: Theme.roomTools

    Grid {
        id: line
        anchors.centerIn: parent
        columns: pill.narrow ? 1 : 2
        spacing: Theme.spaceSign
        horizontalItemAlignment: Grid.AlignHCenter
        verticalItemAlignment: Grid.AlignVCenter

        Icon {
            id: lock
            name: "lock"
            size: 16
            color: Theme.textSoft
        }
        AppText {
            id: words
            width: pill.narrow ? 80 : undefined
            text: Texts.room_whiteboardReadOnly
            color: Theme.textSoft
            font.pixelSize: Theme.captionSize
            horizontalAlignment: pill.narrow ? Text.AlignHCenter : Text.AlignLeft
        }
    }
}
