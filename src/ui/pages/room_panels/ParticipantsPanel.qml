import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts

// Who is in the meeting and who waits; for hosts, what they can do for everybody.
RoomSidePanel {
    required property string meetingId

    title: Texts.meeting_participantsSection
}
