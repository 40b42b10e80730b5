import QtQuick
import Palvora.Pages.RoomReactions
import Palvora.Texts
import Palvora.Widgets

// The reactions that are in the air. Presses go through to what lies below. Screen readers hear here
// how the own hand stands.
Item {
    id: overlay

    property alias meetingId: reactions.meetingId
    readonly property bool handRaised: reactions.handRaised

    enabled: false
    onHandRaisedChanged: Spoken.tell(handRaised ? Texts.room_handIsRaised : Texts.room_handIsLowered)

    ReactionsModel {
        id: reactions
    }
    Repeater {
        model: reactions.enabled ? reactions.flying : null
        FlyingReaction {
            aboveToolbar: reactions.aboveToolbar
            rising: reactions.rising
        }
    }
}
