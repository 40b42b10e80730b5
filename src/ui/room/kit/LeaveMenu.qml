import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Asks the host whether he leaves alone or ends the meeting for all. Closing it is no answer.
AppPopup {
    id: menu

    // The leave button's place in the window; empty for the usual corner.
    property rect anchor

    signal leaveChosen()
    signal endChosen()

    dim: false
    padding: Theme.spaceSign
    width: 179
    height: cards.implicitHeight + 12
    x: {
        if (!parent)
            return 0;
        if (anchor.width === 0)
            return Texts.rightToLeft ? 24 : parent.width - width - 24;
        const wanted = Texts.rightToLeft ? anchor.x : anchor.x + anchor.width - width;
        return Math.max(8, Math.min(parent.width - width - 8, wanted));
    }
    // Above the button; below it where that would leave the window.
    y: {
        if (!parent)
            return 0;
        if (anchor.width === 0)
            return parent.height - height - 92;
        const above = anchor.y - height - 12;
        return above >= 8 ? above : anchor.y + anchor.height + 12;
    }

    // No answer has the keyboard yet: two quick keys would end the meeting.
    contentItem: MenuKeys {
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: Texts.room_leaveConfirmTitle

        Column {
            id: cards
            width: parent.width
            spacing: Theme.spaceXs

            LeaveCard {
                width: parent.width
                text: Texts.room_endMeetingForAll
                fill: Theme.endForAll
                // The small window's button, pressed once more, may have lain right below it.
                grave: true
                onClicked: {
                    menu.endChosen();
                    menu.close();
                }
            }
            LeaveCard {
                width: parent.width
                text: Texts.room_leaveMeeting
                fill: Theme.roomTile
                onClicked: {
                    menu.leaveChosen();
                    menu.close();
                }
            }
        }
    }
    background: Rectangle {
        radius: Theme.radiusCard
        color: Theme.curtain
        border.width: 1
        border.color: Theme.colorLine
    }
    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.quick }
    }
}
