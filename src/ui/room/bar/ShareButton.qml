import QtQuick
import Palvora.Pages.RoomBar
import Palvora.ScreenShare
import Palvora.Texts
import Palvora.Widgets

// Shares the screen, with its menu.
Row {
    id: share

    required property RoomBarModel bar
    required property ScreenShareModel sharing

    BarButton {
        picture: "screen_share"
        text: share.sharing.sharing ? Texts.room_sharing
            : share.sharing.allowed ? Texts.room_share : Texts.room_shareDisabledByHost
        active: share.sharing.sharing
        Unasked.matter: share.sharing.sharing
        barred: !share.sharing.sharing && !share.sharing.allowed
        enabled: share.bar.live
        onClicked: share.sharing.press()
    }
    BarChevron {
        text: Texts.room_screenShareSettings
        menu: ShareMenu {
            meetingId: share.bar.meetingId
            onShareWanted: share.sharing.press()
        }
    }
}
