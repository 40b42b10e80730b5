import QtQuick
import Palvora.Theme

// Names the entries of a menu that follow it.
AppText {
    leftPadding: Theme.spaceM
    rightPadding: Theme.spaceM
    topPadding: Theme.spaceS
    bottomPadding: Theme.spaceXs
    soft: true
    font.pixelSize: Theme.captionSize
    font.weight: Font.DemiBold
}
