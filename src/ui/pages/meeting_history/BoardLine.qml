import QtQuick
import Palvora.Pages.MeetingHistory
import Palvora.Texts
import Palvora.Widgets

HistoryLine {
    id: line

    required property var modelData
    required property PastSessionsModel history

    iconName: "chalkboard-simple"
    text: modelData.name
    facts: modelData.facts

    AppIconButton {
        visible: line.modelData.hasImage
        iconName: "eye"
        text: Texts.meeting_whiteboardView
        onClicked: line.history.viewBoard(line.modelData.boardId)
    }
    DownloadButton {
        visible: line.modelData.hasImage
        history: line.history
        key: line.modelData.pictureKey
        idleIcon: "image"
        idleText: Texts.meeting_whiteboardDownloadImage
    }
    DownloadButton {
        history: line.history
        key: line.modelData.dataKey
        idleIcon: "file"
        idleText: Texts.meeting_whiteboardDownloadData
    }
}
