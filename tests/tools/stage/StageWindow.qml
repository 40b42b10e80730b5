import QtQuick
import Palvora.Pages.RoomStage
import Palvora.Texts

Window {
    visible: true
    color: "#0B0B0B"

    RoomStage {
        LayoutMirroring.enabled: Texts.rightToLeft
        LayoutMirroring.childrenInherit: true
        anchors.fill: parent
        meetingId: "m1"
        focus: true
    }
}
