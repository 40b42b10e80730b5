import QtQuick
import Palvora.Forms
import Palvora.ProfilePicture
import Palvora.Texts
import Palvora.Widgets

AppModal {
    id: dialog

    // One of them: a file, or the photo itself.
    property alias file: model.file
    property alias photo: model.photo

    title: Texts.profileCropTitle

    CropModel {
        id: model
        onFinished: dialog.finished(true)
    }
    CropView {
        id: view
        width: parent.width
        focus: true
        enabled: !model.busy
        source: model.picture
    }
    ErrorBanner {
        width: parent.width
        text: view.status === Image.Error ? Texts.profileCropFailed : model.error
    }
    actions: [
        AppModalSecondaryButton {
            onClicked: dialog.finished(undefined)
        },
        AppModalPrimaryButton {
            text: Texts.profileUsePhoto
            busy: model.busy
            enabled: view.status === Image.Ready
            onClicked: model.use(view.part)
        }
    ]
}
