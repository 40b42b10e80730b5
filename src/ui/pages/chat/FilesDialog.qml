import QtQuick.Dialogs
import Palvora.Texts

FileDialog {
    property bool pictures: false

    title: Texts.chat_attach
    fileMode: FileDialog.OpenFiles
    nameFilters: pictures ? ["*.jpg *.jpeg *.png *.webp *.gif *.heic"] : []
}
