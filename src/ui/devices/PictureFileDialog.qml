import QtQuick.Dialogs
import Palvora.Texts

// The desktop's own dialog. It is large, so it is loaded when it is first asked for.
FileDialog {
    title: Texts.room_bgCustomTile
    nameFilters: ["*.jpg *.jpeg *.png *.webp *.gif *.bmp *.svg"]
}
