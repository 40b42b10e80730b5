import QtQuick
import Palvora.Model
import Palvora.Texts
import Palvora.Widgets

// What stands in the place of a list that is a part of its page: that it loads, has failed, or holds
// nothing.
Loader {
    id: view

    required property ListPageModel list
    // In place of the reason, which then stands below it.
    property string failedTitle
    property string emptyIcon: "tray"
    property string emptyTitle
    property string emptyText
    // While the list is narrowed to what is not there.
    property string unmatchedTitle: Texts.common_noMatches

    active: visible
    sourceComponent: list.failed ? failed : list.loading ? loading : nothing

    Component {
        id: loading
        LoadingStateView { title: Texts.commonLoading }
    }
    Component {
        id: failed
        ErrorStateView {
            title: view.failedTitle || view.list.failure
            message: view.failedTitle ? view.list.failure : ""
            actionLabel: Texts.commonRetry
            onAction: view.list.reload()
        }
    }
    Component {
        id: nothing
        EmptyStateView {
            iconName: view.list.nothingFound ? "magnifying-glass" : view.emptyIcon
            title: view.list.nothingFound ? view.unmatchedTitle : view.emptyTitle
            message: view.list.nothingFound ? "" : view.emptyText
        }
    }
}
