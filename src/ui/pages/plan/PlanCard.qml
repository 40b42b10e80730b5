import QtQuick
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// A plan that can be bought.
Rectangle {
    id: card

    required property var modelData

    signal bought()

    implicitWidth: 260
    implicitHeight: content.height + 2 * Theme.spaceLl + (buy.visible ? buy.height + Theme.spaceLl : 0)
    radius: Theme.radiusCard
    color: Theme.surface
    border.width: modelData.recommended ? 2 : 1
    border.color: modelData.recommended ? Theme.primary : Theme.border

    Column {
        id: content
        x: Theme.spaceLl
        y: Theme.spaceLl
        width: parent.width - 2 * x
        spacing: Theme.spaceM

        Item {
            width: parent.width
            height: Math.max(name.height, 24)

            AppText {
                id: name
                anchors.left: parent.left
                anchors.right: current.visible ? current.left : parent.right
                anchors.rightMargin: current.visible ? Theme.spaceS : 0
                anchors.verticalCenter: parent.verticalCenter
                text: card.modelData.name
                font.pixelSize: Theme.titleSize
                font.weight: Font.DemiBold
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            AppBadge {
                id: current
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                text: Texts.plan_currentPlan
                tone: AppBadge.Info
                visible: card.modelData.current
            }
        }
        PlanPrice {
            width: parent.width
            amount: card.modelData.price
            period: card.modelData.period
        }
        AppText {
            width: parent.width
            text: card.modelData.note
            visible: text !== ""
            soft: true
            font.pixelSize: Theme.smallSize
        }
        AppDivider { width: parent.width }
        Repeater {
            model: card.modelData.figures
            PlanFigure {}
        }
    }
    AppButton {
        id: buy
        anchors.bottom: parent.bottom
        anchors.bottomMargin: Theme.spaceLl
        x: Theme.spaceLl
        width: parent.width - 2 * x
        compact: true
        kind: card.modelData.recommended ? AppButton.Primary : AppButton.Secondary
        text: card.modelData.action
        visible: text !== ""
        Accessible.name: text + ", " + card.modelData.name
        onClicked: card.bought()
    }
}
