import QtQuick
import QtQuick.Layouts
import Palvora.Theme
import Palvora.Widgets

AppButton {
    kind: AppButton.Neutral
    radius: Theme.radiusCard
    implicitHeight: 42
    font.pixelSize: Theme.bodySize
    Layout.minimumWidth: implicitWidth
    font.weight: Font.Medium
}
