import QtQuick
import QtQuick.Layouts
import Palvora.Pages.SharedMedia
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Stands in for a video that does not play here.
Item {
    id: card

    required property string meetingId
    required property string reason
    required property string diagnostic
    required property bool isGone

    clip: true

    VideoCardModel {
        id: video
        meetingId: card.meetingId
    }
    Image {
        anchors.fill: parent
        source: WebPictures.source(video.picture)
        fillMode: Image.PreserveAspectCrop
        asynchronous: true
        Accessible.ignored: true
    }
    Rectangle {
        anchors.fill: parent
        color: Theme.pictureText
    }
    Flickable {
        id: scroller
        anchors.fill: parent
        contentHeight: Math.max(height, content.implicitHeight + 48)
        interactive: contentHeight > height

        ColumnLayout {
            id: content
            anchors.centerIn: parent
            width: Math.min(scroller.width - 32, 420)
            spacing: Theme.spaceS

            Icon {
                Layout.alignment: Qt.AlignHCenter
                name: "video"
                size: 40
                color: Theme.colorInk
            }
            Line {
                text: video.title || Texts.room_sharedMediaBanner
                font.pixelSize: Theme.labelSize
                font.weight: Font.DemiBold
                maximumLineCount: 2
                elide: Text.ElideRight
            }
            Line {
                text: video.position && !card.isGone ? Texts.room_sharedMediaHostAt(video.position) : ""
                color: Theme.colorInkSoft
            }
            Line {
                text: card.reason
                color: Theme.colorInkSoft
            }
            Line {
                text: card.diagnostic
                color: Theme.colorInkSoft
                font.pixelSize: Theme.captionSize
            }
            Line {
                text: card.isGone ? "" : Texts.room_sharedMediaOpenHint
                color: Theme.colorInkSoft
            }
            AppButton {
                Layout.alignment: Qt.AlignHCenter
                Layout.topMargin: Theme.spaceS
                Layout.maximumWidth: content.width
                visible: !card.isGone
                compact: true
                iconName: "arrow-square-out"
                text: video.wasOpened ? Texts.room_sharedMediaReopen : Texts.room_sharedMediaOpenInBrowser
                onClicked: video.open()
            }
        }
    }

    component Line: AppText {
        Layout.fillWidth: true
        visible: text !== ""
        color: Theme.colorInk
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
    }
}
