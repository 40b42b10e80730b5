import QtQuick
import Palvora.Theme
import Palvora.Widgets

AppButton {
    kind: AppButton.Neutral
    radius: Theme.radiusCard
    implicitHeight: 42
    font.pixelSize: Theme.bodySize
    font.weight: Font.Medium
}
