import QtQuick
import Palvora.Pages.Chat
import Palvora.Theme
import Palvora.Widgets

// A picture of a message, small.
Pressable {
    id: cell

    required property var attachment
    required property string meetingId
    // How many more there are than places.
    property int more: 0
    // There is nothing to show, and nobody forbids it.
    readonly property bool blank: !file.loading && !file.denied && (file.viewUrl === "" || picture.status === Image.Error)

    signal shapeKnown(real shape)

    text: attachment.fileName
    radius: 10

    AttachmentModel {
        id: file
        meetingId: cell.meetingId
        attachment: cell.attachment
        eager: true
    }
    contentItem: Item {
        clip: true

        Image {
            id: picture
            anchors.fill: parent
            source: WebPictures.source(file.smallPicture)
            sourceSize.width: 480
            fillMode: Image.PreserveAspectCrop
            asynchronous: true
            onStatusChanged: {
                if (status === Image.Error)
                    file.askAnew();
                else if (status === Image.Ready && implicitHeight > 0)
                    cell.shapeKnown(implicitWidth / implicitHeight);
            }
        }
        Spinner {
            anchors.centerIn: parent
            size: 22
            color: Theme.textHint
            visible: file.loading || picture.status === Image.Loading
        }
        Icon {
            anchors.centerIn: parent
            name: file.denied ? "lock" : "image"
            size: 20
            color: Theme.textHint
            visible: file.denied || picture.status === Image.Error
        }
        Rectangle {
            anchors.fill: parent
            visible: cell.more > 0
            color: Theme.pictureDim

            AppText {
                anchors.centerIn: parent
                text: "+" + cell.more
                color: Theme.colorInk
                font.pixelSize: Theme.headingSize
                font.weight: Font.Bold
            }
        }
    }
    background: Rectangle {
        radius: cell.radius
        color: Theme.pictureBlank
    }
}
