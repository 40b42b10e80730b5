import QtQuick
import Palvora.Frames
import Palvora.Media
import Palvora.Navigation
import Palvora.Pages.Joining
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

PlainPage {
    id: page

    title: Texts.meeting_qrScanTitle
    Theme.ofMeeting: true
    Keys.onEscapePressed: leave()

    function leave() {
        if (Navigator.canGoBack)
            Navigator.back();
        else
            Navigator.go("/guest-join");
    }

    QrScannerModel { id: model }

    Rectangle {
        anchors.fill: parent
        color: Theme.film
    }
    VideoView {
        anchors.fill: parent
        source: model.picture
    }

    // The window that the code belongs into; everything around it is dimmed.
    Item {
        id: frame
        x: (parent.width - width) / 2
        y: (parent.height - height) / 2 - 30
        width: 270
        height: 270
        visible: !model.failed

        Rectangle {
            readonly property real reach: Math.max(page.width, page.height)
            anchors.centerIn: parent
            width: frame.width + 2 * reach
            height: frame.height + 2 * reach
            radius: reach + 12
            color: "transparent"
            border.width: reach
            border.color: Theme.pictureDim
        }
        Rectangle {
            anchors.fill: parent
            radius: Theme.radiusCard
            color: "transparent"
            border.width: 2
            border.color: Qt.alpha(Theme.primary, 0.6)
        }
        Repeater {
            model: 4
            Item {
                id: corner
                required property int index

                anchors.fill: parent
                rotation: 90 * index
                Rectangle { x: -2; y: -2; width: 30; height: 4; radius: 2 }
                Rectangle { x: -2; y: -2; width: 4; height: 30; radius: 2 }
            }
        }
    }
    ErrorStateView {
        anchors.fill: parent
        visible: model.failed
        title: Texts.settings_cameraPreviewUnavailable
        message: model.reason
        actionLabel: Texts.commonGoBack
        onAction: page.leave()
    }

    Item {
        width: parent.width
        height: 56

        AppIconButton {
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            focus: true
            iconName: "x"
            text: Texts.commonClose
            tint: Theme.colorInk
            onClicked: page.leave()
        }
        AppText {
            anchors.centerIn: parent
            width: parent.width - 112
            text: page.title
            color: Theme.colorInk
            font.pixelSize: Theme.titleSize
            font.weight: Font.DemiBold
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AppIconButton {
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            visible: model.canSwitch
            iconName: "camera-rotate"
            text: Texts.meeting_qrSwitchCamera
            tint: Theme.colorInk
            onClicked: model.switchCamera()
        }
    }
    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 48
        width: Math.min(parent.width - 80, hint.implicitWidth + 40)
        height: hint.height + 24
        radius: Theme.radiusCard
        color: Theme.pictureText
        visible: !model.failed

        AppText {
            id: hint
            x: 20
            y: 12
            width: parent.width - 40
            text: Texts.meeting_qrPointCamera
            color: Theme.colorInk
            font.pixelSize: Theme.smallSize
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
