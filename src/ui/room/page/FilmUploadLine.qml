import QtQuick
import Palvora.Pages.Room
import Palvora.Pages.RoomStage
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Tells of a video file on its way to everybody, where the banner of that video will be.
StageBanner {
    id: line

    property alias meetingId: film.meetingId

    implicitHeight: 40
    icon: "monitor-play"
    tint: AppColors.primaryLight
    text: film.text
    Spoken.news: text
    Unasked.matter: film.action
    Unasked.once: true

    FilmUploadModel {
        id: film
    }
    AppProgressBar {
        anchors.verticalCenter: parent.verticalCenter
        width: Math.min(200, line.width / 4)
        visible: film.sending
        value: film.percent / 100
    }
    AppButton {
        anchors.verticalCenter: parent.verticalCenter
        kind: film.sending ? AppButton.Text : AppButton.Primary
        compact: true
        verticalPadding: Theme.spaceXs
        text: film.action
        onClicked: film.act()
    }
    AppIconButton {
        anchors.verticalCenter: parent.verticalCenter
        visible: !film.sending
        text: Texts.commonClose
        iconName: "x"
        iconSize: 18
        tint: Theme.colorInk
        onClicked: film.end()
    }
}
