pragma Singleton
import QtQuick
import Palvora.Widgets

// Changes the picture of the signed-in user.
QtObject {
    id: chooser

    property bool open: false

    // `view` is any item in the window.
    function change(view: Item) {
        const frame = view.Window.window.contentItem;
        Modals.show(Qt.resolvedUrl("PictureOriginDialog.qml"), {}, origin => {
            if (origin === "file")
                chooseFile(frame);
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
    function chooseFile(frame: Item) {
        if (open)
            return;
        const photos = Qt.createComponent("qrc:/qt-project.org/imports/Palvora/Widgets/PhotoFileDialog.qml");
        const dialog = photos.createObject(frame);
        dialog.accepted.connect(() => crop({ file: dialog.selectedFile }));
        dialog.visibleChanged.connect(() => {
            open = dialog.visible;
            if (!open)
                dialog.destroy();
        });
        dialog.open();
    }
}
