import QtQuick
import QtQuick.Layouts
import Palvora.Theme
import Palvora.Widgets

RowLayout {
    property alias text: label.text

    spacing: Theme.spaceM

    AppDivider { Layout.fillWidth: true }
    AppText {
        id: label
        soft: true
        font.pixelSize: Theme.captionSize
    }
    AppDivider { Layout.fillWidth: true }
}
