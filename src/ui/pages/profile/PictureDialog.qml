import QtCore
import QtQuick.Dialogs
import Palvora.Texts

// The desktop's own dialog. It is large, so it is loaded when it is first asked for.
FileDialog {
    title: Texts.profileChooseFile
    currentFolder: StandardPaths.standardLocations(StandardPaths.PicturesLocation)[0]
    nameFilters: ["*.jpg *.jpeg *.png *.webp *.gif *.bmp"]
}
