import QtQuick.Layouts
import Palvora.Theme
import Palvora.Widgets

AppButton {
    radius: Math.min(Theme.radiusCard, height / 2)
    font.pixelSize: Theme.bodySize
    Layout.minimumWidth: implicitWidth
}
