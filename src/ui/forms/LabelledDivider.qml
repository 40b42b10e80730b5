import QtQuick
import QtQuick.Layouts
import Palvora.Theme
import Palvora.Widgets

RowLayout {
    property alias text: label.text

    spacing: 12

    AppDivider { Layout.fillWidth: true }
    AppText {
        id: label
        soft: true
        font.pixelSize: Theme.captionSize
    }
    AppDivider { Layout.fillWidth: true }
}
