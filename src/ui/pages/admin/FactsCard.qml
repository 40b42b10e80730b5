import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A few facts with their names. One with a `share` of the whole has a bar that shows it.
AppCard {
    id: card

    required property string title
    property string note
    required property var facts
    default property alias sign: end.data

    padding: Theme.spaceL
    raised: false

    Column {
        width: card.width - 2 * card.padding
        spacing: Theme.spaceM

        Item {
            width: parent.width
            height: Math.max(heading.height, end.height)
            AppText {
                id: heading
                anchors.left: parent.left
                anchors.right: end.left
                anchors.verticalCenter: parent.verticalCenter
                text: card.title
                font.pixelSize: Theme.labelSize
                font.weight: Font.DemiBold
            }
            Row {
                id: end
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
            }
        }
        Repeater {
            model: card.facts
            Column {
                id: fact
                required property var modelData
                width: parent.width
                spacing: Theme.spaceXs

                Item {
                    width: parent.width
                    height: label.height
                    Accessible.role: Accessible.StaticText
                    Accessible.name: fact.modelData.label + ": " + fact.modelData.value
                    AppText {
                        id: label
                        anchors.left: parent.left
                        text: fact.modelData.label
                        soft: true
                        wrapMode: Text.NoWrap
                    }
                    OutsideText {
                        anchors.left: label.right
                        anchors.leftMargin: Theme.spaceM
                        anchors.right: parent.right
                        written: fact.modelData.value
                        font.weight: Font.Medium
                        horizontalAlignment: Text.AlignRight
                    }
                }
                AppProgressBar {
                    width: parent.width
                    visible: fact.modelData.share !== undefined
                    value: fact.modelData.share ?? 0
                    Accessible.ignored: true
                }
            }
        }
        AppText {
            width: parent.width
            text: card.note
            visible: text !== ""
            soft: true
            font.pixelSize: Theme.smallSize
        }
    }
}
