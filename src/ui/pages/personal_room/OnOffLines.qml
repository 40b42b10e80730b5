import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What is allowed and what is not.
Column {
    id: column

    required property var lines

    width: parent ? parent.width : implicitWidth
    spacing: Theme.spaceS

    Repeater {
        model: column.lines

        Row {
            id: line

            required property var modelData

            anchors.left: parent?.left
            spacing: Theme.spaceS
            Accessible.role: Accessible.StaticText
            Accessible.name: modelData.text + ": " + onOff.text

            AppText {
                id: words
                width: Math.min(implicitWidth, column.width - onOff.width - parent.spacing)
                text: line.modelData.text
            }
            AppText {
                id: onOff
                text: line.modelData.on ? Texts.pmi_on : Texts.pmi_off
                color: line.modelData.on ? Theme.success : Theme.textSoft
                font.weight: Font.DemiBold
            }
        }
    }
}
