import Palvora.Texts
import Palvora.Widgets

// Chooses a photo.
FileChoice {
    title: Texts.profileChooseFile
    filter: PhotoFiles.filter()
    folder: PhotoFiles.folder()
}
