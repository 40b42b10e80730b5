import QtQuick
import Palvora.Frames
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The plan in use, and those that can be bought.
PlainPage {
    id: page

    title: Texts.nav_planSubscription

    readonly property real margin: Theme.wide ? Theme.spaceXxl : Theme.spaceL

    PlansModel { id: offers }

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }
    PageHeading {
        id: heading
        x: page.margin
        y: Theme.spaceXl
        width: parent.width - 2 * x
        title: page.title
    }
    AppTabs {
        id: tabs
        anchors.top: heading.bottom
        anchors.topMargin: Theme.spaceM
        x: page.margin
        width: parent.width - 2 * x
        labels: [Texts.plan_tabMyPlan, Texts.plan_tabPricing]
        onChosen: view.contentY = 0
    }
    PageScroll {
        id: view
        anchors.top: tabs.bottom
        anchors.bottom: parent.bottom
        width: parent.width
        clip: true
        contentHeight: tab.height + 2 * Theme.spaceXl

        Loader {
            id: tab
            x: page.margin
            y: Theme.spaceXl
            width: Math.min(1100, view.width - 2 * x)
            active: !offers.loading && offers.failure === ""
            sourceComponent: tabs.currentIndex === 0 ? mine : pricing
        }
    }
    Loader {
        anchors.fill: view
        active: !tab.active
        sourceComponent: offers.failure !== "" ? failed : waiting
    }
    Component {
        id: mine
        MyPlanTab {
            plans: offers
            onPricesWanted: tabs.choose(1)
        }
    }
    Component {
        id: pricing
        PricingTab { plans: offers }
    }
    Component {
        id: waiting
        LoadingStateView { title: Texts.commonLoading }
    }
    Component {
        id: failed
        ErrorStateView {
            title: offers.failure
            actionLabel: Texts.commonRetry
            onAction: offers.reload()
        }
    }
}
