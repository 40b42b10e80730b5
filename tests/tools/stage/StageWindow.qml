import QtQuick
import Palvora.Pages.RoomStage
import Palvora.Texts
import Palvora.Theme

Window {
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true
    visible: true
    color: Theme.room

    RoomStage {
        anchors.fill: parent
        meetingId: "m1"
        focus: true
    }
}
