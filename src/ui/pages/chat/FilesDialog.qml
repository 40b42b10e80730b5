import QtQuick.Dialogs
import Palvora.Texts
import Palvora.Widgets

PageFileDialog {
    property bool pictures: false

    title: Texts.chat_attach
    fileMode: FileDialog.OpenFiles
    nameFilters: pictures ? [PhotoFiles.filter(["heic"])] : []
}
