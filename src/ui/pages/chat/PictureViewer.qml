import QtQuick
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The pictures of a message over the whole window, one at a time.
Loader {
    id: viewer

    required property string meetingId

    function open(pictures: var, index: int) {
        active = true;
        item.pictures = pictures;
        item.open();
        item.show(index);
    }

    active: false
    sourceComponent: FullScreenPopup {
        id: sheet

        property var pictures: []
        title: Texts.chat_photo

        function show(index: int) {
            pages.currentIndex = index;
            pages.positionViewAtIndex(index, ListView.Beginning);
        }

        ListView {
            id: pages
            anchors.fill: parent
            orientation: ListView.Horizontal
            snapMode: ListView.SnapOneItem
            highlightRangeMode: ListView.StrictlyEnforceRange
            highlightMoveDuration: Theme.slow
            boundsBehavior: Flickable.StopAtBounds
            keyNavigationEnabled: true
            focus: true
            model: sheet.pictures

            delegate: PictureViewerPage {
                required property var modelData

                width: pages.width
                height: pages.height
                attachment: modelData
                meetingId: viewer.meetingId
            }
        }
        AppIconButton {
            anchors.left: parent.left
            anchors.top: parent.top
            anchors.margins: Theme.spaceL
            iconName: "download-simple"
            iconSize: 24
            tint: Theme.colorInk
            fill: Theme.pictureDim
            text: Texts.chat_download
            onClicked: pages.currentItem?.download()
        }
        AppText {
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            anchors.bottomMargin: Theme.spaceLl
            text: (pages.currentIndex + 1) + " / " + pages.count
            color: Theme.colorInkSoft
            font.pixelSize: Theme.smallSize
        }
    }
}
