import QtQuick
import Palvora.Navigation
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The plan in use, what it allows, and why a higher one may be worth it.
Column {
    id: tab

    required property PlansModel plans
    readonly property bool active: plans.mine.name !== undefined

    signal pricesWanted()

    spacing: Theme.spaceXl

    EmptyStateView {
        width: parent.width
        visible: !tab.active
        iconName: "package"
        title: Texts.plan_noPlan
        actionLabel: Texts.plan_tabPricing
        onAction: tab.pricesWanted()
    }
    AppCard {
        width: parent.width
        visible: tab.active
        raised: false

        Column {
            id: card
            width: parent.width
            spacing: Theme.spaceM

            AppText {
                width: parent.width
                text: tab.plans.mine.name ?? ""
                font.pixelSize: Theme.headingSize
                font.weight: Font.DemiBold
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            PlanPrice {
                width: parent.width
                amount: tab.plans.mine.price ?? ""
                period: tab.plans.mine.period ?? ""
            }
            AppText {
                width: parent.width
                text: tab.plans.mine.validity ?? ""
                soft: true
            }
            Flow {
                width: parent.width
                topPadding: Theme.spaceS
                spacing: Theme.spaceS
                visible: tab.plans.mine.paid ?? false

                AppButton {
                    compact: true
                    kind: AppButton.Secondary
                    text: Texts.purchase_kindAddSeats
                    onClicked: Navigator.go(tab.plans.linkToMore(1))
                }
                AppButton {
                    compact: true
                    kind: AppButton.Secondary
                    text: Texts.purchase_kindRenewal
                    onClicked: Navigator.go(tab.plans.linkToMore(0))
                }
                AppButton {
                    compact: true
                    kind: AppButton.Neutral
                    text: Texts.manage_title
                    onClicked: Navigator.go("/plan-subscription/manage")
                }
            }
        }
    }
    Grid {
        id: figures
        width: parent.width
        visible: tab.active
        columns: width > 640 ? 4 : 2
        spacing: Theme.spaceM

        Repeater {
            model: tab.plans.mine.figures ?? []
            StatCard {
                required property var modelData
                width: (figures.width - (figures.columns - 1) * figures.spacing) / figures.columns
                label: modelData.label
                value: modelData.value
            }
        }
    }
    WhyUpgradePanel {
        width: parent.width
        visible: tab.plans.upgrade.title !== undefined
        upgrade: tab.plans.upgrade
        onChosen: Navigator.go(tab.plans.linkTo(tab.plans.upgrade.code))
    }
}
