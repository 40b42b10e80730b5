import QtQuick
import Palvora.Pages.Auth
import Palvora.Theme
import Palvora.Widgets

AppText {
    width: parent.width
    text: "v" + model.version
    visible: model.version !== ""
    soft: true
    font.pixelSize: Theme.tinySize
    horizontalAlignment: Text.AlignHCenter

    AppVersionModel { id: model }
}
