import QtQuick
import Palvora.Pages.RoomReactions

// The reactions that are in the air. Presses go through to what lies below.
Item {
    id: overlay

    property alias meetingId: reactions.meetingId

    enabled: false
    visible: reactions.enabled

    ReactionsModel {
        id: reactions
    }
    Repeater {
        model: reactions.flying
        FlyingReaction {
            aboveToolbar: reactions.aboveToolbar
            rising: reactions.rising
        }
    }
}
