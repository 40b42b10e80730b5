import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What the next plan would bring.
Rectangle {
    id: panel

    required property var upgrade

    signal chosen()

    implicitHeight: content.height + 2 * Theme.spaceXl
    radius: Theme.radiusCard
    color: Theme.primarySoft

    Column {
        id: content
        x: Theme.spaceXl
        y: Theme.spaceXl
        width: parent.width - 2 * x
        spacing: Theme.spaceLl

        AppText {
            width: parent.width
            text: panel.upgrade.title ?? ""
            font.pixelSize: Theme.titleSize
            font.weight: Font.DemiBold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        Grid {
            id: reasons
            width: parent.width
            columns: width > 560 ? 2 : 1
            columnSpacing: Theme.spaceXl
            rowSpacing: Theme.spaceL

            Repeater {
                model: panel.upgrade.reasons ?? []

                Item {
                    id: reason

                    required property var modelData

                    width: (reasons.width - (reasons.columns - 1) * reasons.columnSpacing) / reasons.columns
                    height: words.height

                    Icon {
                        id: sign
                        anchors.left: parent.left
                        y: 2
                        name: reason.modelData.icon
                        size: 24
                        color: Theme.primary
                    }
                    Column {
                        id: words
                        anchors.left: sign.right
                        anchors.leftMargin: Theme.spaceM
                        anchors.right: parent.right
                        spacing: Theme.spaceXxs

                        AppText {
                            width: parent.width
                            text: reason.modelData.title
                            font.weight: Font.DemiBold
                        }
                        AppText {
                            width: parent.width
                            text: reason.modelData.text
                            soft: true
                        }
                    }
                }
            }
        }
        AppButton {
            anchors.left: parent.left
            compact: true
            text: Texts.purchase_kindUpgrade
            onClicked: panel.chosen()
        }
    }
}
