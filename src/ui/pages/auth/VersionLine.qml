import QtQuick
import Palvora.Pages.Auth
import Palvora.Widgets

AppText {
    width: parent.width
    text: "v" + model.version
    visible: model.version !== ""
    soft: true
    font.pixelSize: 11
    horizontalAlignment: Text.AlignHCenter

    AppVersionModel { id: model }
}
