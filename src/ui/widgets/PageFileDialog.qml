import QtQuick
import QtQuick.Dialogs
import Palvora.Widgets

// The desktop's own dialog for files, which closes with its page: nobody would take the choice.
FileDialog {
    id: dialog

    readonly property Connections leaving: Connections {
        target: Modals
        function onPageLeft() {
            dialog.close();
        }
    }
}
