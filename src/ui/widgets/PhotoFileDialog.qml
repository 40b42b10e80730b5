import QtQuick.Dialogs
import Palvora.Texts
import Palvora.Widgets

// The desktop's own dialog for a photo. It is large: load it when it is first asked for.
FileDialog {
    title: Texts.profileChooseFile
    nameFilters: [PhotoFiles.filter()]
    currentFolder: PhotoFiles.folder()
}
