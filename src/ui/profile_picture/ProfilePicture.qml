pragma Singleton
import QtQuick
import Palvora.Widgets

// Changes the picture of the signed-in user.
QtObject {
    id: chooser

    readonly property PhotoFileDialog photos: PhotoFileDialog {
        onChosen: files => chooser.crop({ file: files[0] })
    }

    // `view` is any item in the window.
    function change(view: Item) {
        const frame = view.Window.window.contentItem;
        Modals.show(Qt.resolvedUrl("PictureOriginDialog.qml"), {}, origin => {
            if (origin === "file")
                photos.open(frame);
            else if (origin === "selfie")
                Modals.show(Qt.resolvedUrl("SelfieDialog.qml"), {}, taken => {
                    if (taken)
                        crop(taken);
                });
        });
    }

    function crop(photo: var) {
        Modals.show(Qt.resolvedUrl("CropDialog.qml"), photo, undefined);
    }
}
