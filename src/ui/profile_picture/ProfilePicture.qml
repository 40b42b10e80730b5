pragma Singleton
import QtQuick
import Palvora.Widgets

// Changes the picture of the signed-in user.
QtObject {
    id: chooser

    property bool open: false

    // `view` is any item in the window.
    function change(view: Item) {
        if (open)
            return;
        const photos = Qt.createComponent("qrc:/qt-project.org/imports/Palvora/Widgets/PhotoFileDialog.qml");
        const dialog = photos.createObject(view.Window.window.contentItem);
        dialog.accepted.connect(() => Modals.show(Qt.resolvedUrl("CropDialog.qml"), { file: dialog.selectedFile }, undefined));
        dialog.visibleChanged.connect(() => {
            open = dialog.visible;
            if (!open)
                dialog.destroy();
        });
        dialog.open();
    }
}
