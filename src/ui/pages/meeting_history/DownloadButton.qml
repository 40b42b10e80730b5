import QtQuick
import Palvora.Pages.MeetingHistory
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Fetches a file, shows how far it is, and stops it when pressed again.
AppIconButton {
    id: control

    required property PastSessionsModel history
    required property string key
    property string idleIcon: "download-simple"
    property string idleText: Texts.download_action

    readonly property var percent: history.downloads[key]
    readonly property bool running: percent !== undefined

    iconName: running ? "x" : idleIcon
    text: running ? Texts.commonCancel : idleText
    tint: running ? Theme.primary : Theme.textSoft
    focusPolicy: Qt.TabFocus  // a space after the click would stop it
    onClicked: history.download(key)

    leftPadding: padding + (running ? figure.width : 0)

    AppText {
        id: figure
        x: control.padding
        anchors.verticalCenter: parent.verticalCenter
        visible: control.running
        text: control.percent + "%"
        color: Theme.primary
        font.pixelSize: Theme.captionSize
    }
}
