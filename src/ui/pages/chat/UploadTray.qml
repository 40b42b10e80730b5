import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Files on their way, and what is said to them.
Item {
    id: tray

    required property var uploads
    required property string caption

    implicitHeight: 76 + (words.visible ? words.height : 0)

    ListView {
        id: files
        anchors.left: parent.left
        anchors.right: label.left
        anchors.rightMargin: Theme.spaceS
        y: 6
        height: 64
        orientation: ListView.Horizontal
        spacing: Theme.spaceS
        clip: true
        model: tray.uploads

        delegate: Rectangle {
            id: tile

            required property string name
            required property string preview
            required property bool done
            required property bool failed

            width: 64
            height: 64
            radius: Theme.radius
            color: Theme.field
            clip: true
            Accessible.role: Accessible.StaticText
            Accessible.name: name

            Image {
                anchors.fill: parent
                visible: tile.preview !== ""
                source: tile.preview
                sourceSize: Qt.size(128, 128)
                fillMode: Image.PreserveAspectCrop
                asynchronous: true
                autoTransform: true
            }
            Icon {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 12
                visible: tile.preview === ""
                name: "file"
                size: 24
            }
            AppText {
                x: 4
                y: 42
                width: 56
                visible: tile.preview === ""
                text: tile.name
                font.pixelSize: 10
                wrapMode: Text.NoWrap
                elide: Text.ElideMiddle
                horizontalAlignment: Text.AlignHCenter
            }
            Rectangle {
                anchors.fill: parent
                visible: !tile.done && !tile.failed
                color: Theme.pictureDim

                Spinner {
                    anchors.centerIn: parent
                    size: 20
                    color: Theme.colorInk
                }
            }
            Icon {
                anchors.right: parent.right
                anchors.bottom: parent.bottom
                anchors.margins: Theme.spaceXs
                visible: tile.done || tile.failed
                name: tile.done ? "check-circle-fill" : "x-circle-fill"
                size: 18
                color: tile.done ? Theme.success : Theme.danger
            }
        }
    }
    AppText {
        id: label
        anchors.right: parent.right
        anchors.verticalCenter: files.verticalCenter
        text: Texts.chat_uploading
        soft: true
        font.pixelSize: Theme.captionSize
        wrapMode: Text.NoWrap
    }
    AppText {
        id: words
        anchors.top: files.bottom
        width: parent.width
        visible: tray.caption !== ""
        topPadding: Theme.spaceXs
        text: tray.caption
        soft: true
        font.pixelSize: Theme.smallSize
        maximumLineCount: 2
        elide: Text.ElideRight
    }
}
