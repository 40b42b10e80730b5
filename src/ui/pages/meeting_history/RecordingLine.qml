import QtQuick
import Palvora.Pages.MeetingHistory
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

HistoryLine {
    id: line

    required property var modelData
    required property PastSessionsModel history

    iconName: "video-camera"
    text: modelData.name
    facts: modelData.facts

    AppText {
        anchors.verticalCenter: parent.verticalCenter
        leftPadding: Theme.spaceS
        rightPadding: Theme.spaceS
        visible: text !== ""
        text: line.modelData.state
        color: line.modelData.failed ? Theme.errorText : Theme.primary
        font.pixelSize: Theme.captionSize
        font.weight: Font.Bold
    }
    AppIconButton {
        visible: line.modelData.there
        iconName: "play-circle"
        text: Texts.common_play
        onClicked: line.history.play(line.modelData.key)
    }
    DownloadButton {
        visible: line.modelData.there
        history: line.history
        key: line.modelData.key
    }
}
