import QtQuick
import Palvora.Devices
import Palvora.Forms
import Palvora.ProfilePicture
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The user before his camera; answers {photo}, which he takes.
AppModal {
    id: dialog

    title: Texts.profileTakeSelfie

    SelfieModel {
        id: selfie
        onTaken: photo => dialog.finished({ photo: photo })
    }
    CameraView {
        id: camera
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width, 300)
        height: width
        onHasPictureChanged: if (hasPicture) capture.forceActiveFocus(Qt.OtherFocusReason)
    }
    Item {
        width: 1
        height: Theme.spaceL
        visible: camera.failed
    }
    ErrorBanner {
        width: parent.width
        text: camera.failed ? Texts.settings_cameraPreviewUnavailable : ""
    }
    actions: [
        AppModalSecondaryButton {
            onClicked: dialog.finished(undefined)
        },
        AppModalPrimaryButton {
            id: capture
            text: Texts.profileSelfieCapture
            enabled: camera.hasPicture
            onClicked: selfie.take(camera.source)
        }
    ]
}
