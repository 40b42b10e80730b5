import QtQuick
import Palvora.ParticipantMenu
import Palvora.ProfilePicture
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The three dots of a person of the meeting.
AnchoredMenuButton {
    id: button

    required property string meetingId
    required property string identity
    // For those who do not see whose dots these are.
    property string name
    // On a video, where it needs a ground of its own.
    property bool tileStyle: true
    property bool includeMediaItems: true

    text: ""
    Accessible.name: name === "" ? Texts.commonMore : Texts.commonMore + ", " + name
    iconName: "dots-three-vertical-bold"
    iconSize: tileStyle ? 16 : 18
    padding: tileStyle ? 4 : 8
    horizontalPadding: tileStyle ? 0 : 8
    radius: 12
    tint: tileStyle ? Theme.colorInk : Theme.colorInkFaint
    fill: tileStyle ? Theme.pictureDim : "transparent"

    entries: () => {
        model.active = true;
        return model.item.entries();
    }
    onSelected: action => model.item.choose(action)

    Loader {
        id: model
        active: false
        sourceComponent: ParticipantMenuModel {
            meetingId: button.meetingId
            identity: button.identity
            includeMediaItems: button.includeMediaItems
            onProfilePictureWanted: ProfilePicture.change(button)
            onLeft: button.closeMenu()
        }
    }
}
