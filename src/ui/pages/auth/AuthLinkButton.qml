import QtQuick
import Palvora.Widgets

AppLink {
    font.weight: Font.DemiBold
}
