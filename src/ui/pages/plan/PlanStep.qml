import QtQuick
import Palvora.Forms
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The plan, for how many hosts, and how it is paid.
Column {
    id: step

    required property PurchaseModel purchase

    signal otherPlanWanted()

    spacing: Theme.spaceXl

    SectionCard {
        title: Texts.purchase_selectedPlan

        FormRow {
            width: parent.width
            horizontalPadding: Theme.spaceL
            text: step.purchase.planName
            note: step.purchase.planNote

            AppLink {
                text: Texts.purchase_changePlan
                onClicked: step.otherPlanWanted()
            }
        }
        FactRow {
            modelData: ({ label: Texts.purchase_hostsPerPlan, value: step.purchase.upTo })
        }
    }
    SectionCard {
        title: Texts.purchase_hostsTitle
        note: Texts.purchase_hostsBody

        FactRow {
            modelData: ({ label: Texts.purchase_currentHosts, value: step.purchase.currentHosts })
        }
        FormRow {
            width: parent.width
            horizontalPadding: Theme.spaceL
            text: Texts.purchase_numberOfHostsTitle
            named: true
            note: step.purchase.hostLimit

            NumberStepper {
                minimum: 1
                maximum: step.purchase.mostHosts
                value: step.purchase.hosts
                lessText: Texts.purchase_fewerHosts
                moreText: Texts.purchase_moreHosts
                Accessible.name: Texts.purchase_numberOfHostsTitle
                onChangeRequested: value => step.purchase.hosts = value
            }
        }
    }
    SectionCard {
        title: Texts.purchase_billingCycle

        Repeater {
            model: step.purchase.cycles
            CycleRow {
                ticked: step.purchase.annual === modelData.annual
                onClicked: step.purchase.annual = modelData.annual
            }
        }
    }
}
