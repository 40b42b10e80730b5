import QtQuick
import Palvora.Pages.Room
import Palvora.Pages.RoomBar
import Palvora.RoomKit
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The bar and the line above the stage of a narrow window.
Item {
    id: header

    required property RoomHeaderModel status
    required property string elapsed
    required property bool leaveHasMenu
    required property int pageIndex
    required property int pageCount
    readonly property Item leaveButton: leaveButton

    signal backClicked()
    signal leaveClicked()

    implicitHeight: bar.height + line.height

    Rectangle {
        id: bar
        width: parent.width
        height: 54
        color: Theme.roomBar

        AppIconButton {
            id: back
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceSign
            anchors.verticalCenter: parent.verticalCenter
            iconName: "arrow-left"
            iconSize: 24
            text: Texts.commonGoBack
            tint: Theme.colorInk
            onClicked: header.backClicked()
        }
        Item {
            id: middle
            anchors.left: back.right
            anchors.right: sound.left
            height: parent.height

            Row {
                // In the middle of the bar where it has room there.
                x: Math.max(0, Math.min(middle.width - width, (bar.width - width) / 2 - middle.x))
                anchors.verticalCenter: parent.verticalCenter
                spacing: Theme.spaceSign
                visible: header.elapsed !== ""

                RoomIcon {
                    anchors.verticalCenter: parent.verticalCenter
                    icon: header.status.recordingIcon
                    size: 18
                    color: Theme.error
                    visible: header.status.recording
                    Accessible.ignored: false
                    Accessible.name: header.status.recordingText
                }
                RoomClock {
                    text: header.elapsed
                }
            }
        }
        AudioOutputButton {
            id: sound
            anchors.right: leaveButton.left
            anchors.rightMargin: Theme.spaceXs
            anchors.verticalCenter: parent.verticalCenter
            width: 40
            height: 40
        }
        LeaveSplitButton {
            id: leaveButton
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceM
            anchors.verticalCenter: parent.verticalCenter
            text: Texts.waitingLeave2
            showChevron: header.leaveHasMenu
            onClicked: header.leaveClicked()
        }
    }
    Item {
        id: line

        readonly property real dotsWidth: header.pageCount > 1 ? Math.max(56, Math.min(170, 0.34 * width)) : 0
        readonly property real side: (width - dotsWidth) / 2 - 14

        anchors.top: bar.bottom
        width: parent.width
        height: 34

        RoomPill {
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            maximumWidth: line.side
            icon: "assets/icons/room/speaking.svg"
            tint: Theme.colorInk
            color: Theme.speakingSign
            text: header.status.speaker
            spoken: text + ", " + Texts.room_speaking
            visible: text !== ""
        }
        PageDots {
            anchors.centerIn: parent
            width: line.dotsWidth
            active: header.pageIndex
            count: header.pageCount
            visible: header.pageCount > 1
        }
        RoomPill {
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            maximumWidth: line.side
            icon: header.status.networkIcon
            tint: header.status.networkNews ? Theme.colorInk : "transparent"
            color: header.status.networkNews ? Theme.danger : Theme.roomTile
            text: header.status.networkText
            Spoken.news: header.status.networkNews
        }
    }
}
