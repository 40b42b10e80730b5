import QtQuick
import Palvora.Theme
import Palvora.Widgets

// "BDT 600 / user / month".
Flow {
    id: price

    required property string amount
    required property string period

    spacing: Theme.spaceSign

    AppText {
        id: number
        text: price.amount
        font.pixelSize: Theme.headingSize
        font.weight: Font.Bold
    }
    AppText {
        height: number.height
        text: price.period
        visible: text !== ""
        soft: true
    }
}
