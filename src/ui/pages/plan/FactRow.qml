import QtQuick
import Palvora.Forms
import Palvora.Theme
import Palvora.Widgets

// A line that says something: {label, value}.
FormRow {
    required property var modelData

    width: parent ? parent.width : implicitWidth
    horizontalPadding: Theme.spaceL
    text: modelData.label

    AppText {
        text: modelData.value
        font.weight: Font.DemiBold
    }
}
