import Palvora.Texts
import Palvora.Widgets

// Chooses a photo. It is large: load it when it is first asked for.
PageFileDialog {
    title: Texts.profileChooseFile
    nameFilters: [PhotoFiles.filter()]
    currentFolder: PhotoFiles.folder()
}
