import QtQuick
import Palvora.Theme
import Palvora.Widgets

AppText {
    leftPadding: 16
    rightPadding: 16
    topPadding: 8
    bottomPadding: 4
    width: parent.width
    soft: true
    font.pixelSize: Theme.captionSize
    font.weight: Font.DemiBold
    Accessible.role: Accessible.Heading
}
