import QtQuick
import QtQuick.Layouts
import Palvora.Navigation
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The plans there are, one beside the other.
Column {
    id: tab

    required property PlansModel plans

    spacing: Theme.spaceXl

    Flow {
        width: parent.width
        spacing: Theme.spaceM

        AppText {
            width: Math.min(implicitWidth, parent.width)
            height: Math.max(implicitHeight, toggle.height)
            rightPadding: Texts.rightToLeft ? 0 : Theme.spaceM
            leftPadding: Texts.rightToLeft ? Theme.spaceM : 0
            text: Texts.plan_chooseHeading
            font.pixelSize: Theme.titleSize
            font.weight: Font.DemiBold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        BillingCycleToggle {
            id: toggle
            annual: tab.plans.annual
            saving: tab.plans.saving
            onChosen: annual => tab.plans.annual = annual
        }
    }
    GridLayout {
        width: parent.width
        columns: Math.max(1, Math.min(cards.count, Math.floor((width + columnSpacing) / (250 + columnSpacing))))
        columnSpacing: Theme.spaceL
        rowSpacing: Theme.spaceL

        Repeater {
            id: cards
            model: tab.plans.plans

            PlanCard {
                Layout.fillWidth: true
                Layout.preferredWidth: 250
                Layout.fillHeight: true
                onBought: Navigator.go(tab.plans.linkTo(modelData.code))
            }
        }
    }
    AppText {
        width: parent.width
        text: Texts.plan_comparisonTitle
        font.pixelSize: Theme.titleSize
        font.weight: Font.DemiBold
        Accessible.role: Accessible.Heading
        Accessible.name: text
    }
    PlanComparison {
        width: parent.width
        plans: tab.plans.plans
        lines: tab.plans.comparison
    }
}
