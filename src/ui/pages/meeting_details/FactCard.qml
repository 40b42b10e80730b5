import QtQuick
import Palvora.Pages.MeetingDetails
import Palvora.Theme
import Palvora.Widgets

// Things to know of a meeting, some of them side by side.
SectionCard {
    id: card

    required property string heading
    required property MeetingDetailsModel details
    // Each a list of facts; an undefined one leaves its place free.
    required property var lines

    Item {
        width: card.width
        height: 52

        AppText {
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceL
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceL
            anchors.verticalCenter: parent.verticalCenter
            text: card.heading
            font.pixelSize: Theme.labelSize
            font.weight: Font.DemiBold
            wrapMode: Text.NoWrap
            elide: Text.ElideRight
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
    }
    // By their number: a fact that changes keeps its place, and the keyboard its button.
    Repeater {
        model: card.lines.length

        Row {
            id: row

            required property int index
            readonly property var facts: card.lines[index] ?? []

            width: card.width

            Repeater {
                model: row.facts.length

                Item {
                    id: cell

                    required property int index

                    width: row.width / row.facts.length
                    height: 64

                    AppDivider {
                        anchors.left: parent.left
                        visible: cell.index > 0
                        width: 1
                        height: parent.height
                    }
                    Loader {
                        anchors.fill: parent
                        active: row.facts[cell.index] !== undefined
                        sourceComponent: FactLine {
                            dense: true
                            modelData: row.facts[cell.index] ?? ({})
                            details: card.details
                        }
                    }
                }
            }
        }
    }
}
