import QtQuick
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What the purchase costs, or why it has no price.
Rectangle {
    id: summary

    required property PurchaseModel purchase

    implicitHeight: content.height + 2 * Theme.spaceLl
    radius: Theme.radiusCard
    color: Theme.surface
    border.width: 1
    border.color: Theme.border

    Column {
        id: content
        x: Theme.spaceLl
        y: Theme.spaceLl
        width: parent.width - 2 * x
        spacing: Theme.spaceM

        Item {
            width: parent.width
            height: heading.height

            AppText {
                id: heading
                anchors.left: parent.left
                anchors.right: wheel.left
                text: Texts.purchase_orderSummary
                font.pixelSize: Theme.labelSize
                font.weight: Font.DemiBold
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            Spinner {
                id: wheel
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                size: 16
                visible: summary.purchase.pricing
            }
        }
        Column {
            width: parent.width
            spacing: Theme.spaceS
            visible: summary.purchase.refusal !== ""

            AppText {
                width: parent.width
                text: summary.purchase.refusal
                color: Theme.errorText
                Spoken.news: text
            }
            AppLink {
                anchors.left: parent.left
                text: Texts.commonRetry
                visible: summary.purchase.passing
                onClicked: summary.purchase.askPrice()
            }
        }
        Column {
            width: parent.width
            spacing: Theme.spaceM
            visible: summary.purchase.refusal === ""
            // The old price, until the new one is there.
            opacity: summary.purchase.pricing ? 0.45 : 1

            Repeater {
                model: summary.purchase.summary
                OrderLine {}
            }
            Column {
                width: parent.width
                spacing: Theme.spaceXxs
                visible: summary.purchase.nextBilling !== ""

                AppText {
                    width: parent.width
                    text: Texts.purchase_nextBilling
                    font.weight: Font.DemiBold
                }
                AppText {
                    width: parent.width
                    text: summary.purchase.nextBilling
                    soft: true
                    font.pixelSize: Theme.smallSize
                }
            }
        }
        AppDivider { width: parent.width }
        Repeater {
            model: [
                { icon: "lock", text: Texts.purchase_securePayment },
                { icon: "receipt", text: Texts.purchase_invoiceIncluded }
            ]
            Row {
                required property var modelData
                anchors.left: parent.left
                spacing: Theme.spaceS
                Icon {
                    anchors.verticalCenter: parent.verticalCenter
                    name: modelData.icon
                    size: 16
                    color: Theme.textSoft
                }
                AppText {
                    text: modelData.text
                    soft: true
                    font.pixelSize: Theme.smallSize
                }
            }
        }
    }
}
