import QtQuick
import Palvora.Pages.RoomStage
import Palvora.Pages.Whiteboard
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The large area while the whiteboard is open.
Item {
    id: layout

    required property StageModel model

    readonly property real toolsThickness: tools.vertical ? tools.implicitWidth : tools.implicitHeight
    // Only recordings show the screen that the user shares meanwhile.
    readonly property bool hidesOwnScreen: model.sharedScreen.isLocal

    StageBanner {
        x: layout.model.banner.x
        y: layout.model.banner.y
        width: layout.model.banner.width
        height: layout.model.banner.height
        icon: "assets/icons/room/white_board.svg"
        text: layout.hidesOwnScreen ? Texts.room_shareHidden : layout.model.title.trim() || Texts.room_whiteboardBanner
        lines: layout.hidesOwnScreen ? 2 : 1
        tint: layout.hidesOwnScreen ? Theme.attention : Theme.colorInk

        AppButton {
            visible: layout.model.mayEnd
            kind: AppButton.Text
            compact: true
            iconName: "x"
            text: Texts.room_whiteboardClose
            busy: layout.model.ending
            onClicked: layout.model.end(StageModel.Whiteboard)
        }
    }
    WhiteboardToolbar {
        id: tools
        x: layout.model.tools.x + (vertical ? 0 : (layout.model.tools.width - width) / 2)
        y: layout.model.tools.y
        width: vertical ? layout.model.tools.width : Math.min(layout.model.tools.width, implicitWidth)
        height: layout.model.tools.height
        meetingId: layout.model.meetingId
        vertical: !layout.model.isColumn
    }
    WhiteboardCanvas {
        x: layout.model.main.x
        y: layout.model.main.y
        width: layout.model.main.width
        height: layout.model.main.height
        meetingId: layout.model.meetingId
    }
}
