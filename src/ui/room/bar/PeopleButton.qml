import QtQuick
import Palvora.Pages.RoomBar
import Palvora.Texts

BarButton {
    id: button

    required property RoomBarModel bar

    picture: "participants"
    text: Texts.meeting_participantsSection
    count: bar.people
    countIsUrgent: false
    active: bar.wide && bar.participantsOpen
    Accessible.checkable: true
    Accessible.checked: bar.participantsOpen
    onClicked: bar.toggleParticipants()

    KnockRings {
        anchors.fill: parent
        anchors.margins: -8
        z: -1
        knocking: button.bar.waiting > 0 && !button.bar.participantsOpen
    }
}
