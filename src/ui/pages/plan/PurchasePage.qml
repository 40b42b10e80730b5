import QtQuick
import Palvora.Forms
import Palvora.Frames
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Buys a plan, or more hosts for it, in four steps.
PageFrame {
    id: page

    property string plan
    property string cycle
    property var seats
    property string replaces

    readonly property bool wideEnough: width > 820
    readonly property bool paying: deal.step === PurchaseModel.Payment

    title: deal.title
    home: "/plan-subscription"
    maximumWidth: 1040
    loading: deal.loading
    failure: deal.failure
    onRetried: deal.reload()
    unsaved: payer.unsaved
    empty: !deal.known
    emptyIcon: "package"
    emptyTitle: Texts.purchase_refusedNotPurchasable

    function back() {
        if (deal.step === PurchaseModel.Plan)
            askToLeave();
        else
            deal.goTo(deal.step - 1);
    }
    function forward() {
        if (deal.step === PurchaseModel.Plan)
            deal.goTo(PurchaseModel.Company);
        else if (deal.step === PurchaseModel.Company)
            payer.save();
        else
            deal.pay();
    }

    PurchaseModel {
        id: deal
        plan: page.plan
        wantedCycle: page.cycle
        wantedSeats: page.seats
        replaces: page.replaces
    }
    CompanyInfoModel {
        id: payer
        onFinished: {
            deal.goTo(PurchaseModel.Review);
            deal.askPrice();  // it names the company
        }
    }

    Column {
        width: parent.width
        spacing: Theme.spaceXl
        Keys.onEscapePressed: event => {
            event.accepted = !deal.busy && !payer.busy && (deal.step === PurchaseModel.Company || deal.step === PurchaseModel.Review);
            if (event.accepted)
                page.back();
        }

        PurchaseStepper {
            width: parent.width
            step: deal.step
        }
        Flow {
            width: parent.width
            spacing: Theme.spaceXl

            Column {
                id: main
                width: page.wideEnough && !page.paying ? parent.width - summary.width - Theme.spaceXl : parent.width
                spacing: Theme.spaceXl

                Loader {
                    width: parent.width
                    sourceComponent: [chooseStep, companyStep, reviewStep, paymentStep][deal.step]
                }
                ErrorBanner {
                    width: parent.width
                    text: deal.step === PurchaseModel.Company ? payer.error : deal.step === PurchaseModel.Review ? deal.error : ""
                }
                FormActions {
                    width: parent.width
                    visible: !page.paying
                    text: [Texts.purchase_proceedToCheckout, Texts.purchase_continue, Texts.purchase_continueToPayment][deal.step] ?? ""
                    cancelText: Texts.purchase_back
                    busy: deal.busy || payer.busy
                    main.enabled: deal.step === PurchaseModel.Company || deal.priced
                    onAccepted: page.forward()
                    onCancelled: page.back()
                }
            }
            OrderSummary {
                id: summary
                width: page.wideEnough ? 340 : parent.width
                visible: !page.paying
                purchase: deal
            }
        }
    }
    Component {
        id: chooseStep
        PlanStep {
            purchase: deal
            onOtherPlanWanted: page.leave()
        }
    }
    Component {
        id: companyStep
        CompanyStep {
            company: payer
            onSubmitted: page.forward()
        }
    }
    Component {
        id: reviewStep
        SectionCard {
            title: Texts.purchase_planSummary
            Repeater {
                model: deal.facts
                FactRow {}
            }
        }
    }
    Component {
        id: paymentStep
        PaymentResult {
            order: deal.order
            canReturn: true
            onRepeated: deal.goTo(PurchaseModel.Review)
        }
    }
}
